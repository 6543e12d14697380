#pragma once

/// Completes the weeks of the word jumble that have no words yet. Each line is one week, in the format
/// `phrase|prompt|part of the phrase that is shown from the start|picture|words`. For each week, chooses six words.
/// Marks letters in them that together form the phrase, by changing these letters to upper case. The words are the
/// names of the picture files in the folder `pictures`. A word is repeated after a year at the earliest. One call
/// covers at most one year. Returns the number of weeks that it has completed.
int FindJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures);
