#pragma once

/// Picks six words for each week of the word jumble that has none yet, whose marked letters form the phrase. Words are
/// the names of the pictures in the folder; a word repeats after a year at the earliest. Lines read `phrase|what it
/// means|what is given|picture|words`. Handles one year and returns the number of completed weeks.
int FindJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures);
