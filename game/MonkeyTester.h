#pragma once

#include "ads/videos/RewardedVideo.h"
#include "app/util/Lists.h"
#include "economy/store/Store.h"
#include "game/ClickableButtons.h"
#include "game/CorrectLetter.h"
#include "game/GameTest.h"
#include "lobby/notifications/PushNotificationPromptDialog.h"
#include "platform/input/Input.h"
#include "platform/widgets/ScrollView.h"
#include "platform/widgets/TextField.h"
#include "services/reporting/Reporting.h"
#include "services/TestService.h"
#include "state/FeatureHooks.h"
#include "ui/dialogs/ShareDialog.h"

namespace client {

/// A simulated player for monkey tests. About half of the time, does what a typical player would do next. Otherwise
/// presses a random button, preferably one that was pressed least. Uses the game's released settings and a local
/// service.
class MonkeyTester : protected TestService, public GameTest {
public:
    explicit MonkeyTester(int seed) : dice(seed) {
        game::FeatureHooks::AreTutorialsAndLimitsOff = false;
        Open();
    }
    ~MonkeyTester() override { game::FeatureHooks::AreTutorialsAndLimitsOff = true; }

    void Visit(int touches) {
        for (; touches > 0; --touches) {
            try {
                dice.Next(2) ? TapNext() : Explore();
            } catch (const platform::DriveError&) { // the button is covered, or no longer exists
                GoBack();
            }
            if (engine->IsQuitting()) Open();
            OnActionDone();
        }
    }
    /// Simulates that the player returns after 15 hours and has played a few more matches.
    void ComeBackTomorrow() {
        game::LivePlayer& player = *GameState::Player;
        constexpr int turns = 15;
        game::IncTurnsCompletedForFeatures(player, turns);
        player.record.set_turns_completed(player.record.turns_completed() + turns);
        game::SetCounter(player, "MatchesStarted", game::GetCounterValue(player, "MatchesStarted") + 3);
        constexpr std::chrono::hours away(15);
        host.SetClockOffset(backend::Id((platform::MainLoop::Get().RealTime() + away).count()));
        ComeBackAfter(away);
        OnActionDone();
    }

protected:
    void TestBody() override {}
    /// Called after each action of the simulated player.
    virtual void OnActionDone() {}

    /// Starts the game as in a desktop window, where the game's own dialogs simulate those of a phone.
    void Open() {
        Start();
        SimulateConsentForms();
        SimulateNotifications();
        SimulateStoreSheets();
        SimulateShareSheets();
        SimulateAds();
    }
    void TryRunUntilIdle() { engine->RunUntilIdle(platform::Seconds(5)); }

    Random dice;

private:
    void GoBack() {
        client::GoBack(driver);
        TryRunUntilIdle();
    }

    /// Takes the next step of a typical player: for example, closes a dialog, opens a match, places a letter or submits
    /// the turn.
    void TapNext() {
        if (driver.IsShown("InputText")) driver.Find("InputText")->Get<platform::TextField>()->SetText("Albert");
        for (const char* button : {"take", "claim", "OKButton", "guest", "save", "StartGameBtn", "ContinueButton",
                                   "tutorialRematchButton", "rematchButton", "random", "PlayButton"})
            if (driver.IsShown(button)) return Touch(button);
        if (ServiceLocator::UI->IsDialogOpen() || !ShownBoard()) return GoBack();
        if (!PlaceCorrectLetter(driver)) return Touch("SubmitButton");
        TryRunUntilIdle();
    }
    void Touch(const char* name) {
        driver.Tap(name);
        TryRunUntilIdle();
    }
    void Explore() {
        struct Candidate {
            int priority;
            std::string name;
            platform::Vec2 middle;
        };
        std::vector<Candidate> candidates;
        for (const auto& [button, middle] : FindClickableButtons()) {
            std::string name = button->node->Path();
            // Remove digits, so that all cells of a list count as one button.
            std::erase_if(name, [](unsigned char c) { return std::isdigit(c); });
            candidates.push_back({pressCounts[name] * 4 + dice.Next(6), std::move(name), middle});
        }
        if (candidates.empty() || dice.Next(12) == 0) return GoBack();
        if (dice.Next(6) == 0) return Scroll();
        const Candidate& chosen = *std::ranges::min_element(candidates, {}, &Candidate::priority);
        ++pressCounts[chosen.name];
        Swipe(chosen.middle, {});
    }
    void Scroll() {
        std::vector<const platform::ScrollView*> scrollViews;
        for (const platform::Node* root : engine->Roots())
            for (const auto* view : root->GetAllBelow<platform::ScrollView>())
                if (view->node->IsActiveInTree()) scrollViews.push_back(view);
        if (scrollViews.empty()) return;
        const auto& view = *scrollViews[std::size_t(dice.Next(int(scrollViews.size())))];
        const float distance = dice.Next(3) ? 700.f : -700.f; // scrolls forward in two of three cases
        Swipe(MiddleOf(*view.node), view.vertical ? platform::Vec2{0, distance} : platform::Vec2{-distance, 0});
    }
    void Swipe(platform::Vec2 from, platform::Vec2 distance) {
        constexpr int frames = 8;
        platform::Input& input = platform::Input::Get();
        input.Press(0, from);
        for (int i = 1; i <= frames && distance != platform::Vec2(); ++i) {
            engine->Step();
            input.Move(0, from + distance * (float(i) / frames));
        }
        engine->Step();
        input.Release(0);
        TryRunUntilIdle();
    }
    platform::Vec2 MiddleOf(const platform::Node& node) const {
        const auto corners = node.WorldCorners();
        return engine->WorldToScreen((corners[0] + corners[2]) * .5f);
    }

    std::map<std::string, int> pressCounts;
};

} // namespace client
