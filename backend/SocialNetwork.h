#pragma once

#include "backend/Api.h"

namespace backend {

/// The player's account at a social network, if it is linked.
std::optional<json::object> DescribeNetworkUser(ServiceContext& context, Id player);

void AddSocialNetworkActions(Actions& actions);

} // namespace backend
