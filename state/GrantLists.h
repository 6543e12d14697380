#pragma once

#include "app/util/Json.h"
#include "state/Grants.h"

namespace game {

// Lists of grants from services name content records ("e_resource_coin") where a saved one has ids.

/// Puts the id in the place of every quoted name that the content knows; others are logged and stay.
std::string ReplaceEntityTemplateNames(std::string text, const IEntityTemplateProvider& templates);

/// Reads {"Grants": [{"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 100}]}. The
/// error is logged.
std::optional<GrantList> ParseGrantList(const std::string& json, const IEntityTemplateProvider& templates);
/// Grants from a list that was parsed already. It knows resources only, and gives what stands before the first fault:
/// whether there was none.
bool ParseGrantList(const boost::json::array& values, const IEntityTemplateProvider& templates, GrantList& grants);

} // namespace game
