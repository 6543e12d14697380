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

/// Goes back by one screen or dialog. The login calendar can only be closed after its gift is claimed, so this function
/// claims the gift.
inline void GoBack(platform::Driver& driver) {
    const bool isInFront = dynamic_cast<DailyLoginCalendarDialog2*>(ServiceLocator::UI->FindDialog<BaseDialog>());
    constexpr const char* gift = "DailyLoginCalendarDialog2/claim";
    platform::MainLoop::Get().RunGuarded("going back", [&] {
        // Waiting tasks resume only after this callback has returned, as with a real key press.
        if (isInFront && driver.IsShown(gift))
            driver.Find(gift)
                ->Get<platform::Button>()
                // Does not simulate a touch, because the game would count it as an action of the player.
                ->tapped();
        else
            ServiceLocator::UI->OnEscapePressed();
    });
}

/// Base class of tests that run the whole game. The game has no window, and starts with the empty data folder of a new
/// device.
class GameTest : public testing::Test {
protected:
    GameTest() {
        platform::Devices::Use({folder.Path()});
        UXScriptManager::areLessonsOff = true;
    }
    ~GameTest() override { engine.reset(); }

    /// Starts or restarts the program, and waits until the game has nothing left to do.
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
    /// Taps a button on a card or row of the home screen. Opens the card's layout separately, because the card may be
    /// scrolled out of view on the home screen.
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
    void CloseOpenDialogs() {
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    }
    /// Suspends the game for this time and resumes it. After a long time, the game restarts.
    void ComeBackAfter(platform::Seconds away) {
        engine->Pause();
        engine->Resume(away);
        RunUntilIdle();
    }

    static platform::Seconds UntilMidnight() { return game::NextLocalMidnight(GameTime::Now()) - GameTime::Now(); }

    /// Returns the text of a label on the screen; empty if there is no such label.
    std::string Read(std::string_view label) const {
        const platform::Node* node = driver.Find(label);
        const auto* text = node ? node->Get<platform::Text>() : nullptr;
        return text ? text->GetText() : "";
    }
    /// A replacement for the function that plays rewarded videos. Behaves as if no video were available.
    static platform::Task<game::WatchedVideo> GiveNoVideo(game::RewardedVideoOffer) { co_return game::WatchedVideo(); }
    static int CoinsHeld() { return game::GetCoins(*GameState::Player, GameTime::Now()); }
    /// Adds coins, or removes them if `amount` is negative.
    static void GiveCoins(int amount) {
        game::GrantResource(*GameState::Player, game::KnownETs::Coins, amount, GameTime::Now(),
                            game::GrantContextType::Admin);
        // Removes the events of this change, because in the game only commands cause events.
        GameState::Player->pendingEvents.clear();
    }
    /// Taps a button while the player has no coins, and buys none when the shop opens. Restores the coins afterwards.
    void TapWithoutCoins(std::string_view name) {
        const game::TestHook shop(
            game::FeatureHooks::OpenShop,
            [](game::ShoppingContext) -> game::FeatureHooks::Shopping { co_return game::ShopPurchaseResult(); });
        const int held = CoinsHeld();
        GiveCoins(-held);
        Tap(name);
        GiveCoins(held);
    }
    /// Unlocks the features that a player has after this many turns. Marks all announcements and messages as seen.
    static void UnlockByTurns(int turns) {
        game::LivePlayer& player = *GameState::Player;
        game::IncTurnsCompletedForFeatures(player, turns);
        auto& seenAnnouncements =
            *player.record.mutable_ftue_unlocking_features_state()->mutable_new_dialog_seen_count_by_feature_etid();
        for (const auto* feature : player.Templates().GetEntityTemplatesByTag(game::Feature))
            seenAnnouncements[feature->entity_template_id()] = 1;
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
    platform::Driver driver; // finds nodes by name and taps them
};

/// A GameTest in which the game is already running when the test begins.
class RunningGameTest : public GameTest {
protected:
    RunningGameTest() { Start(); }
};

} // namespace client
