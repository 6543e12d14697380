#pragma once

/// Finds six words for weeks of the word jumble that have none yet, such that their marked letters make the phrase. A
/// word is what a picture in the folder shows, and comes again after a year; weeks that are complete stay as they are.
/// Lines read `phrase|what it means|what is given|picture|words`. Looks at one year; gives how many weeks it has
/// filled.
int FindJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures);
