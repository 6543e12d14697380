#pragma once

namespace client {

struct Features;
void RegisterChat(Features& features);

} // namespace client
