#pragma once

#include "content/compiler/ContentSources.h"
#include "platform/core/Time.h"

#include "protocol/entity_template.pb.h"

namespace client {

/// Compiles content sources to complete records. Each record inherits the fields of its parent that it does not set
/// itself. An error text contains the file and the record.
std::expected<game::ContentSet, std::string> CompileContent(std::vector<ContentSource> sources, platform::Time builtOn);

/// Returns the records in the file format that the game loads, SolidFile.
std::string PackContent(const game::ContentSet& set);

/// Returns `baseVersion` with a hash of the bytes as its last number. So equal content has the same version on every
/// computer, and changed content has a different version.
std::string VersionOf(std::string_view baseVersion, std::string_view bytes);
/// Returns the version of content records. It does not depend on the time at which they were compiled.
std::string VersionOf(std::string_view baseVersion, game::ContentSet set);
/// Returns a hash of the protobuf schema of content records.
std::string HashSchema();

} // namespace client
