#pragma once

#include "content/compiler/ContentCompiler.h"

namespace client {

/// Pass the result to EntityTemplateManager::InitFromContentLibrary.
std::expected<game::ContentSet, std::string> LoadCachedEditorContent(const std::filesystem::path& sources,
                                                                     const std::filesystem::path& ids,
                                                                     bool ignoreEditorCache = false);

} // namespace client
