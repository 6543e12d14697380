#pragma once

#include "app/util/Json.h"
#include "state/Grants.h"

namespace game {

// Reads grants from JSON. Services refer to content records by name ("e_resource_coin"), while saved grants contain
// their ids.

/// Replaces each quoted name of a content record with its id. Unknown names are logged and left as they are.
std::string ReplaceEntityTemplateNames(std::string text, const IEntityTemplateProvider& templates);

/// Parses JSON such as {"Grants": [{"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin", "grantAmount":
/// 100}]}. Logs an error and returns none if the text is invalid.
std::optional<GrantList> ParseGrantList(const std::string& json, const IEntityTemplateProvider& templates);
/// Appends the grants from parsed JSON to `grants`. Supports resources only. Returns false at the first invalid grant;
/// the grants before it have already been added.
bool ParseGrantList(const boost::json::array& values, const IEntityTemplateProvider& templates, GrantList& grants);

} // namespace game
