#pragma once

/// Finds six words for each week of the word jumble that has none yet, such that their marked letters make its phrase.
/// A word is what a picture in the folder shows, and serves once; weeks that are complete stay as they are.
/// Lines read `phrase|what it means|what is given|picture|words`. Gives how many weeks were left without words.
int FindJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures);
