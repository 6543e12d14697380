#pragma once

namespace client {

struct Features;

/// Sets game::CurrentActivity::Describe, which returns the match or puzzle that the player is in, as properties for
/// analytics. They are empty if the player is in none.
void RegisterCurrentActivity(Features& features);

} // namespace client
