#pragma once

namespace client {

struct Features;

/// Lets analytics know which match or puzzle the player is in.
void RegisterCurrentActivity(Features& features);

} // namespace client
