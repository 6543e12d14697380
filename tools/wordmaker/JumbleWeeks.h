#pragma once

/// Adds words to lines that have none yet, as far as the available words allow. Returns the number of completed lines.
/// The format of a line is `phrase|prompt|shown part of the phrase|picture|words`.
int AddJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures);
