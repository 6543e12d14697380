#pragma once

namespace client {

struct Features;

/// Registers a function that tells analytics which match or puzzle the player is in.
void RegisterCurrentActivity(Features& features);

} // namespace client
