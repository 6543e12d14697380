#pragma once

#include <filesystem>
#include <string>

namespace platform {

class Node;

/// One layout on a screen of its own, with another behind it.
Node& ShowPage(const std::string& path, const std::string& backdrop = {});

/// A picture of every layout, named like it, in a folder: to look through after a change of a shared look. The backdrop
/// is a layout that lies behind each.
void TakeGallery(const std::filesystem::path& folder, const std::string& backdrop);

} // namespace platform
