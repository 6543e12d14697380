#pragma once

/// Picks six words for each week of the word jumble that has no words yet, and marks letters in them that form the
/// week's phrase. Words are the names of the picture files in the folder. A word repeats after a year at the earliest.
/// Lines read `phrase|what it means|what is given|picture|words`. Handles one year and returns the number of completed
/// weeks.
int FindJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures);
