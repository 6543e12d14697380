#pragma once

namespace client {

struct Features;
void RegisterFriends(Features& features);

} // namespace client
