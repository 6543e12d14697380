#pragma once

/// Chooses six words for each week of the word jumble that has none yet, and marks letters in them that form the week's
/// phrase. The words are the names of the picture files in the folder `pictures`. A word is repeated after a year at
/// the earliest. The lines have the format `phrase|prompt|part of the phrase that is shown from the
/// start|picture|words`. Processes the weeks of one year and returns the number of weeks that it has completed.
int FindJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures);
