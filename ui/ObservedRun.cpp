#include "ui/ObservedRun.h"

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

/// A page that shows a run of a recurring event, and the callback that is called when the run changes, for example when
/// it ends.
struct ObservedRun {
    platform::Ref<Component> page;
    FindRun find;
    /// The run at the last check; none if the run could not be played when the page opened.
    std::optional<Run> run;
    std::function<void()> onChange;
    std::function<bool()> isRightMoment = [] { return true; };
    /// Whether this entry observes rewarded videos instead of a run.
    bool isVideo = false;

    bool NeedsCallback() const { return page && page->IsLive() && find() != run && isRightMoment(); }
};

/// Holds all observed pages, and checks in each frame which of them need their callback.
class ObservedRuns {
public:
    explicit ObservedRuns(platform::Engine& engine) {
        engine.AddPhaseCallback(platform::FramePhase::AppEvents, [this](platform::Seconds) {
            CheckAll();
        }); // runs in each frame, before touches are handled
        engine.AddBusyCheck([this] { return std::ranges::any_of(entries, &ObservedRun::NeedsCallback); });
    }
    static ObservedRuns& Get() { return platform::Engine::Get().Part<ObservedRuns>(); }

    void Add(ObservedRun added) {
        // Replaces an entry in place, since CheckAll() may be iterating over the list.
        const auto existing = std::ranges::find_if(entries, [&](const ObservedRun& entry) {
            return entry.page == added.page && entry.isVideo == added.isVideo;
        });
        if (existing == entries.end())
            entries.push_back(std::move(added));
        else
            *existing = std::move(added);
    }

private:
    void CheckAll() {
        std::erase_if(entries, [](const ObservedRun& entry) { return !entry.page; });
        for (size_t i = 0; i < entries.size(); ++i)
            platform::MainLoop::Get().RunGuarded("a page whose run may be over", [&] {
                if (!entries[i].NeedsCallback()) return;
                entries[i].run = entries[i].find();
                // Called through a copy, since the callback may replace this entry.
                std::function(entries[i].onChange)();
            });
    }

    std::vector<ObservedRun> entries;
};

bool IsInFront(const ScreenView& screen) {
    return screen.Scene().InputEnabled() && screen.Scene().GetActiveScreenView() == &screen && ServiceLocator::UI &&
           !ServiceLocator::UI->IsDialogOpen();
}

/// Returns the current run; none if it is over or if there is no run.
std::optional<Run> FindPlayableRun(const FindRun& find) {
    const Run currentRun = find();
    return currentRun.id != 0 && !currentRun.isOver ? std::optional(currentRun) : std::nullopt;
}

} // namespace

Run CurrentDay() { return {.id = game::LocalDayNumber(GameTime::Now())}; }

void ObserveRun(Component& page, FindRun find, std::function<void()> onChange) {
    const Run currentRun = find();
    ObservedRuns::Get().Add({page, std::move(find), currentRun, std::move(onChange)});
}

void LeaveWhenRunEnds(ScreenView& screen, FindRun find) {
    const auto run = FindPlayableRun(find);
    ObservedRuns::Get().Add(
        {screen, std::move(find), run, [&screen] { screen.Back(); }, [&screen] { return IsInFront(screen); }});
}

void LeaveWhenRunEnds(BaseDialog& dialog, FindRun find) {
    const auto run = FindPlayableRun(find);
    ObservedRuns::Get().Add({dialog, std::move(find), run, [&dialog] { dialog.Close(); }});
}

void CloseWhenOver(BaseDialog& dialog, std::function<bool()> isOpen) {
    LeaveWhenRunEnds(dialog, [isOpen = std::move(isOpen)] { return Run{.id = 1, .isOver = !isOpen()}; });
}

void ObserveVideos(Component& page, std::function<void()> draw, std::function<bool()> isRightMoment) {
    const FindRun find = [] { return Run{.isOver = !game::FeatureHooks::IsRewardedVideoAvailable()}; };
    const auto canDraw = [isRightMoment = std::move(isRightMoment)] { return GameState::Player && isRightMoment(); };
    ObservedRuns::Get().Add({page, find, find(), std::move(draw), canDraw, true});
}

} // namespace client
