#include "ui/ShownVideo.h"

#include "app/GameState.h"
#include "platform/scene/Engine.h"
#include "state/FeatureHooks.h"

namespace client {

using platform::Component;

namespace {

struct VideoPage {
    platform::Ref<Component> page;
    bool hasVideo = false; // when it was drawn
    std::function<void()> draw;
};

/// Everything on screen that offers something for a video.
class VideoPages {
public:
    explicit VideoPages(platform::Engine& engine) {
        engine.At(platform::Moment::AppEvents, [this](platform::Seconds) { Look(); }); // touches come after it
    }
    static VideoPages& Get() { return platform::Engine::Get().Part<VideoPages>(); }

    void Add(VideoPage shown) {
        const auto known = std::ranges::find(all, shown.page, &VideoPage::page);
        if (known == all.end())
            all.push_back(std::move(shown));
        else
            *known = std::move(shown);
    }

private:
    void Look() {
        std::erase_if(all, [](const VideoPage& known) { return !known.page; });
        if (all.empty() || !GameState::Player) return;
        const bool hasVideo = game::FeatureHooks::IsRewardedVideoAvailable();
        for (size_t i = 0; i < all.size(); ++i)
            platform::MainLoop::Get().Guard("a page that offers something for a video", [&] {
                if (all[i].hasVideo != hasVideo && all[i].page && all[i].page->IsLive())
                    std::function(all[i].draw)(); // which says anew what it shows
            });
    }

    std::vector<VideoPage> all;
};

} // namespace

void FollowVideos(Component& page, std::function<void()> draw) {
    VideoPages::Get().Add({page, game::FeatureHooks::IsRewardedVideoAvailable(), std::move(draw)});
}

} // namespace client
