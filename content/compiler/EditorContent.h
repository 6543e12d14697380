#pragma once

#include "content/compiler/ContentCompiler.h"

namespace client {

/// Compiles a developer's content sources when the game starts, without a build. Pass the result to
/// EntityTemplateManager::InitFromContentLibrary. It is cached in the folder of the sources until one of them is newer.
std::expected<game::ContentSet, std::string> LoadCachedEditorContent(const std::filesystem::path& sources,
                                                                     const std::filesystem::path& ids,
                                                                     bool ignoreEditorCache = false);

} // namespace client
