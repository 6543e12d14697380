#pragma once

namespace client {

struct Features;

void RegisterCurrentActivity(Features& features);

} // namespace client
