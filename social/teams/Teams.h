#pragma once

namespace client {

struct Features;
void RegisterTeams(Features& features);

} // namespace client
