#pragma once

#include "content/compiler/ContentSources.h"
#include "platform/core/Time.h"

#include "protocol/entity_template.pb.h"

namespace client {

/// Makes complete records of the sources: each takes over what its parent says and itself does not. An error names the
/// file and the record.
std::expected<game::ContentSet, std::string> CompileContent(std::vector<ContentSource> sources, platform::Time builtOn);

/// The container that the game loads.
std::string PackContent(const game::ContentSet& set);

/// The first two numbers of the version given, and a last one that follows from the bytes: wherever the same content is
/// made, it has the same version, and changed content has another.
std::string VersionOf(std::string_view given, std::string_view bytes);
/// Of records, whenever they were made.
std::string VersionOf(std::string_view given, game::ContentSet set);
/// Follows from the members that records may have.
std::string DescribeSchema();

} // namespace client
