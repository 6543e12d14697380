#pragma once

namespace client {

struct Features;

/// Tells analytics what the player is in the middle of.
void RegisterPlayedNow(Features& features);

} // namespace client
