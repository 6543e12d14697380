#pragma once

#include "platform/scene/Component.h"

namespace client {

/// Said by each page that offers something for a video, whenever it draws that. Once there is a video where there was
/// none, or none any more, `draw` is called until the page has drawn it anew: it may wait for a better moment. After
/// each video the next one takes some seconds to come.
void FollowVideos(platform::Component& page, std::function<void()> draw);

} // namespace client
