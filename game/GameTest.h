#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "content/KnownETs.h"
#include "game/Game.h"
#include "lobby/login_calendar/DailyLoginCalendarDialog2.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Text.h"
#include "platform/run/Driver.h"
#include "platform/scene/Engine.h"
#include "platform/widgets/Button.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"
#include "state/TestHook.h"
#include "tutorial/UXScriptManager.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace client {

/// Closes what is in front; the login calendar only by claiming its gift.
inline void GoBack(platform::Driver& driver) {
    const bool isInFront = dynamic_cast<DailyLoginCalendarDialog2*>(ServiceLocator::UI->FindDialog<BaseDialog>());
    constexpr const char* gift = "DailyLoginCalendarDialog2/claim";
    platform::MainLoop::Get().Guard("going back",
                                    [&] { // guarded, as a key press is: other tasks run only afterwards
                                        if (isInFront && driver.IsShown(gift))
                                            driver.Find(gift)
                                                ->Get<platform::Button>()
                                                ->tapped(); // not through a touch, which would count as playing
                                        else
                                            ServiceLocator::UI->OnEscapePressed();
                                    });
}

/// The whole game without a window, on a fresh device. All tests that open a screen derive from it.
class GameTest : public testing::Test {
protected:
    GameTest() {
        platform::Devices::Use({folder.Path()});
        UXScriptManager::areLessonsOff = true;
    }
    ~GameTest() override { engine.reset(); }

    /// Starts or restarts the program, and waits until the game is idle.
    void Start() {
        engine.reset();
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        RunUntilIdle();
    }
    void RunUntilIdle() { EXPECT_TRUE(engine->RunUntilIdle(platform::Seconds(60))); }
    void Tap(std::string_view name) {
        driver.Tap(name);
        RunUntilIdle();
    }
    /// Taps a card or row of home, which may be scrolled out of sight there.
    void TapCard(const std::string& layout, std::string_view button = "card") {
        platform::Node& card = *ServiceLocator::UI->AddHUDElement(layout);
        card.SetName("card");
        Tap(button);
        platform::Destroy(card);
    }
    void PressBack() {
        GoBack(driver);
        RunUntilIdle();
    }
    /// Closes all dialogs that have opened by themselves.
    void TurnDownAll() {
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    }
    /// Suspends the game for this time. If that is long, the game restarts.
    void ComeBackAfter(platform::Seconds away) {
        engine->Pause();
        engine->Resume(away);
        RunUntilIdle();
    }

    static platform::Seconds UntilMidnight() { return game::NextDay(GameTime::Now()) - GameTime::Now(); }

    /// Returns the text of a label on the screen; empty if there is no such label.
    std::string Read(std::string_view label) const {
        const platform::Node* node = driver.Find(label);
        const auto* text = node ? node->Get<platform::Text>() : nullptr;
        return text ? text->GetText() : "";
    }
    /// Replaces the hook that plays videos.
    static platform::Task<game::WatchedVideo> GiveNoVideo(game::RewardedVideoOffer) { co_return game::WatchedVideo(); }
    static int CoinsHeld() { return game::GetCoins(*GameState::Player, GameTime::Now()); }
    /// Takes coins if the amount is negative.
    static void GiveCoins(int amount) {
        game::GrantResource(*GameState::Player, game::KnownETs::Coins, amount, GameTime::Now(),
                            game::GrantContextType::Admin);
        GameState::Player->pendingEvents.clear(); // in the game, only commands send events
    }
    /// Taps as a player without coins, who buys none in the shop either.
    void TapWithoutCoins(std::string_view name) {
        const game::TestHook shop(
            game::FeatureHooks::OpenShop,
            [](game::ShoppingContext) -> game::FeatureHooks::Shopping { co_return game::ShopPurchaseResult(); });
        const int held = CoinsHeld();
        GiveCoins(-held);
        Tap(name);
        GiveCoins(held);
    }
    /// Makes the player one who has played this many turns, and has seen all announcements and messages.
    static void UnlockByTurns(int turns) {
        game::LivePlayer& player = *GameState::Player;
        game::IncTurnsCompletedForFeatures(player, turns);
        auto& met =
            *player.record.mutable_ftue_unlocking_features_state()->mutable_new_dialog_seen_count_by_feature_etid();
        for (const auto* feature : player.Templates().GetEntityTemplatesByTag(game::Feature))
            met[feature->entity_template_id()] = 1;
        for (const int message : {1010, 1020, 1030}) player.record.add_seen_motds(message);
    }
    static game::Grant Reward(game::GrantType type, int subject, int amount, int seconds = 0) {
        game::Grant grant;
        grant.set_grant_type(type);
        grant.set_grant_subject_id(subject);
        grant.set_grant_amount(amount);
        grant.set_expiring_seconds(seconds);
        return grant;
    }

    TempFolder folder;
    std::unique_ptr<platform::Engine> engine;
    platform::Driver driver; // taps by name
};

/// Starts the game before the test.
class RunningGameTest : public GameTest {
protected:
    RunningGameTest() { Start(); }
};

} // namespace client
