#pragma once

#include "app/util/Json.h"
#include "state/Grants.h"

namespace game {

// Services send grants with the names of content records ("e_resource_coin"), where saved ones have ids.

/// Replaces each quoted name of a content record with its id. Unknown names are logged and left as they are.
std::string ReplaceEntityTemplateNames(std::string text, const IEntityTemplateProvider& templates);

/// Reads {"Grants": [{"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 100}]}. The
/// error is logged.
std::optional<GrantList> ParseGrantList(const std::string& json, const IEntityTemplateProvider& templates);
/// Reads grants from parsed JSON; supports resources only. Stops at the first error and returns false, but keeps the
/// grants before it.
bool ParseGrantList(const boost::json::array& values, const IEntityTemplateProvider& templates, GrantList& grants);

} // namespace game
