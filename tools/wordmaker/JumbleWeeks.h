#pragma once

/// Completes lines `phrase|prompt|shown part of the phrase|picture|words` that have no words yet. Returns their number.
int FindJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures);
