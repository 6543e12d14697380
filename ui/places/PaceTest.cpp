#include "ui/places/Pace.h"

#include "content/KnownETs.h"
#include "game/GameTest.h"
#include "platform/core/Dates.h"
#include "platform/core/Files.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/places/AdPacing.h"
#include "ui/places/ForcedPresentations.h"
#include "ui/places/HomeEntries.h"

namespace client {

using namespace std::chrono_literals;

class PaceTest : public RunningGameTest {
protected:
    PaceTest() { game::FeatureHooks::AreTutorialsAndLimitsOff = false; }
    ~PaceTest() override { game::FeatureHooks::AreTutorialsAndLimitsOff = true; }
    void RecordPromptAndWait(PromptKind kind, bool wasAccepted = true) {
        RecordPrompt(kind, wasAccepted);
        RunUntilIdle();
    }
};

TEST_F(PaceTest, PromptsHaveCooldownsThatGrowAfterRefusals) {
    EXPECT_TRUE(MayOpenPrompt(PromptKind::Due));
    for (const auto kind :
         {PromptKind::News, PromptKind::Question, PromptKind::Offer, PromptKind::Help, PromptKind::Tip})
        EXPECT_FALSE(MayOpenPrompt(kind)) << "new players see no optional prompts";
    UnlockByTurns(30);
    EXPECT_TRUE(MayOpenPrompt(PromptKind::News));
    RecordPromptAndWait(PromptKind::Due);
    EXPECT_TRUE(MayOpenPrompt(PromptKind::Due));
    EXPECT_TRUE(MayOpenPrompt(PromptKind::Help));
    for (const auto kind : {PromptKind::News, PromptKind::Question, PromptKind::Offer})
        EXPECT_FALSE(MayOpenPrompt(kind));
    driver.Wait(5min);
    EXPECT_TRUE(MayOpenPrompt(PromptKind::News));
    RecordPromptAndWait(PromptKind::Offer, false);
    driver.Wait(16min);
    EXPECT_FALSE(MayOpenPrompt(PromptKind::Offer));
    driver.Wait(15min);
    EXPECT_TRUE(MayOpenPrompt(PromptKind::Offer));
}

TEST_F(PaceTest, HelpIsOfferedAgainSoonOnlyIfItWasAccepted) {
    UnlockByTurns(30);
    RecordPromptAndWait(PromptKind::Help, true);
    driver.Wait(2min);
    EXPECT_TRUE(MayOpenPrompt(PromptKind::Help));
    RecordPromptAndWait(PromptKind::Help, false);
    driver.Wait(30min);
    EXPECT_FALSE(MayOpenPrompt(PromptKind::Help));
}

/// After an offer, such as a prize wheel or a bundle, ads must wait. After an ad, offers must wait.
TEST_F(PaceTest, AdsAndOffersShareACooldown) {
    UnlockByTurns(30);
    GameState::Player->record.set_turns_completed(30);
    driver.Wait(6min); // there are no ads in the first minutes of a session
    const auto isAdDue = [] { return bool(ShouldShow(KnownETs::InterstitialAdEtid)); };
    EXPECT_TRUE(isAdDue());
    RecordPromptAndWait(PromptKind::Offer);
    driver.Wait(14min);
    EXPECT_FALSE(isAdDue());
    driver.Wait(2min);
    EXPECT_TRUE(isAdDue());
    WrapErrors(Enqueue(
        game::CreateRecordForcedInterstitialViewedCommand(*GameState::Player, "", KnownETs::InterstitialAdEtid)));
    driver.Wait(9min);
    EXPECT_FALSE(MayOpenPrompt(PromptKind::Offer));
    driver.Wait(2min);
    EXPECT_TRUE(MayOpenPrompt(PromptKind::Offer))
        << "offers are due earlier than ads, which would otherwise always come first";
    EXPECT_FALSE(isAdDue());
}

TEST_F(PaceTest, NewsBadgesAppearOneAfterTheOther) {
    auto& days = *GameState::Player->record.mutable_recent_days_turns_played();
    days.Clear();
    // The badge of this button has the highest `Order`, so it appears last.
    auto* offerBadge = ServiceLocator::UI->AddHUDElement("UI/Looks/ShortcutDiscount");
    platform::Node* tabBadge = ServiceLocator::UI->AddHUDElement("UI/Looks/BarTab")->Find("NewBadgeContainer");
    const auto isVisible = [](const platform::Node& badge) { return badge.Get<platform::OpacityGroup>()->opacity > 0; };
    tabBadge->SetActive(true);
    EXPECT_TRUE(isVisible(*tabBadge));
    EXPECT_FALSE(isVisible(*offerBadge)) << "only one badge is visible on the first day of play";
    RecordPromptAndWait(PromptKind::News);
    EXPECT_FALSE(isVisible(*tabBadge)) << "one badge fewer is visible right after a prompt";
    driver.Wait(1min);
    HomeEntries::Get().changed();
    EXPECT_TRUE(isVisible(*tabBadge));
    for (int day = 0; day < 9; ++day) days.Add(20);
    HomeEntries::Get().changed();
    EXPECT_TRUE(isVisible(*offerBadge)) << "more badges are visible after several days of play";
}

/// Each badge in the layouts of the home screen must have a NewsBadge component. Badges with the text "Free" are
/// ignored, since they show a price and not news.
TEST(NewsBadgeTest, EachBadgeForNewsIsANewsBadge) {
    int count = 0;
    for (const char* folder : {"SceneElements/LobbyScene", "UI/Lobby"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(platform::AssetsFolder() / folder)) {
            if (file.path().extension() != ".xml") continue;
            std::istringstream layout(platform::ReadFile(file.path()).value_or(""));
            for (std::string line; std::getline(layout, line);) {
                if (!line.contains("caption.text=\"General/badge_") || line.contains("badge_free")) continue;
                EXPECT_TRUE(line.contains("with=\"NewsBadge\"")) << file.path() << ": " << line;
                ++count;
            }
        }
    EXPECT_GT(count, 3);
}

/// A timer that a wrong clock has set two days ahead must not prevent prompts.
TEST_F(PaceTest, TimersInTheFutureDoNotBlockPrompts) {
    UnlockByTurns(30);
    game::SetTimer(*GameState::Player, "AdTunSC_unasked",
                   std::int64_t(platform::ToUnixTime(GameTime::Now() + std::chrono::hours(48))));
    for (const auto kind : {PromptKind::Due, PromptKind::News, PromptKind::Question}) EXPECT_TRUE(MayOpenPrompt(kind));
}

} // namespace client
