#include "ui/ShownRun.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/scene/Engine.h"
#include "state/FeatureHooks.h"
#include "state/PuzzleDates.h"
#include "ui/BaseDialog.h"
#include "ui/BaseScene.h"
#include "ui/UIManager.h"

namespace client {

using platform::Component;

namespace {

/// A page that shows a run, and the callback for when that run ends.
struct ShownRun {
    platform::Ref<Component> page;
    FindRun find;
    std::optional<Run> run; // none if the run cannot be played
    std::function<void()> onChange;
    std::function<bool()> isRightMoment = [] { return true; };
    /// True if this entry observes rewarded videos. A page may have one such entry and one for its run.
    bool isVideo = false;

    bool IsDue() const { return page && page->IsLive() && find() != run && isRightMoment(); }
};

/// All pages that show a run.
class ShownRuns {
public:
    explicit ShownRuns(platform::Engine& engine) {
        engine.At(platform::FramePhase::AppEvents,
                  [this](platform::Seconds) { CheckAll(); }); // runs in each frame, before touches are handled
        engine.AddBusyCheck([this] { return std::ranges::any_of(entries, &ShownRun::IsDue); });
    }
    static ShownRuns& Get() { return platform::Engine::Get().Part<ShownRuns>(); }

    void Add(ShownRun shown) {
        // Replaces an entry in place, since CheckAll() may be iterating over the list.
        const auto existing = std::ranges::find_if(
            entries, [&](const ShownRun& entry) { return entry.page == shown.page && entry.isVideo == shown.isVideo; });
        if (existing == entries.end())
            entries.push_back(std::move(shown));
        else
            *existing = std::move(shown);
    }

private:
    void CheckAll() {
        std::erase_if(entries, [](const ShownRun& entry) { return !entry.page; });
        for (size_t i = 0; i < entries.size(); ++i)
            platform::MainLoop::Get().Guard("a page whose run may be over", [&] {
                if (!entries[i].IsDue()) return;
                entries[i].run = entries[i].find();
                // Called through a copy, since the callback may replace this entry.
                std::function(entries[i].onChange)();
            });
    }

    std::vector<ShownRun> entries;
};

bool IsInFront(const ScreenView& screen) {
    return screen.Scene().InputEnabled() && screen.Scene().GetActiveScreenView() == &screen && ServiceLocator::UI &&
           !ServiceLocator::UI->IsDialogOpen();
}

/// Returns none if the run cannot be played, so that its screen closes immediately.
std::optional<Run> FindPlayableRun(const FindRun& find) {
    const Run now = find();
    return now.id != 0 && !now.isOver ? std::optional(now) : std::nullopt;
}

} // namespace

Run CurrentDay() { return {.id = game::LocalDayNumber(GameTime::Now())}; }

void ObserveRun(Component& page, FindRun find, std::function<void()> onChange) {
    const Run now = find();
    ShownRuns::Get().Add({page, std::move(find), now, std::move(onChange)});
}

void LeaveWhenRunEnds(ScreenView& screen, FindRun find) {
    const auto run = FindPlayableRun(find);
    ShownRuns::Get().Add(
        {screen, std::move(find), run, [&screen] { screen.Back(); }, [&screen] { return IsInFront(screen); }});
}

void LeaveWhenRunEnds(BaseDialog& dialog, FindRun find) {
    const auto run = FindPlayableRun(find);
    ShownRuns::Get().Add({dialog, std::move(find), run, [&dialog] { dialog.Close(); }});
}

void ObserveVideos(Component& page, std::function<void()> draw, std::function<bool()> isRightMoment) {
    const FindRun find = [] { return Run{.id = game::FeatureHooks::IsRewardedVideoAvailable()}; };
    const auto canDraw = [isRightMoment = std::move(isRightMoment)] { return GameState::Player && isRightMoment(); };
    ShownRuns::Get().Add({page, find, find(), std::move(draw), canDraw, true});
}

} // namespace client
