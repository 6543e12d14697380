#pragma once

namespace client {

struct Features;
void RegisterCosmetics(Features& features);

} // namespace client
