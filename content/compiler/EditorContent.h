#pragma once

#include "content/compiler/ContentCompiler.h"

namespace client {

/// What a developer's content sources say now, without a build: for EntityTemplateManager::InitFromContentLibrary.
/// The result is kept in the sources' folder and compiled anew only when a file there is newer.
std::expected<game::ContentSet, std::string> LoadCachedEditorContent(const std::filesystem::path& sources,
                                                                     const std::filesystem::path& ids,
                                                                     bool ignoreEditorCache = false);

} // namespace client
