#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns the player's account at the social network; none if no account is linked.
std::optional<json::object> DescribeNetworkUser(ServiceContext& context, Id player);

void AddSocialNetworkActions(Actions& actions);

} // namespace backend
