#pragma once

namespace client {

struct Features;

/// An ad that greets a player who was away for a while, under an experiment.
void RegisterAppOpenAds(Features& features);

} // namespace client
