// Weeks in which a page lies open whenever something ends: a season, an event, a race, a round, a day. Then the player
// touches something there, goes home, and has had every prize.
#include "app/util/Trial.h"
#include "game/ButtonsInReach.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "modes/duel_journey/DuelJourneyDialogs.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/SeasonPrizes.h"
#include "modes/race/RaceModeManager.h"
#include "modes/tourney/WeekendPointsTourneyManager.h"
#include "platform/core/Dates.h"
#include "platform/input/Input.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {

using platform::Seconds;
using namespace game::KnownETs;

class OpenPages : protected TestService, public GameTest {
public:
    explicit OpenPages(int seed) : TestService(Rules()), random(seed) {
        host.Do([this](backend::Service& service) { clock = monday - service.GetWorld().Now(); });
        Begin();
        HavePlayed(1000);
        game::SetCounter(*GameState::Player, "MatchesStarted", 200);
        (*GameState::Player->record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 1;
        GiveCoins(500);
        Begin();
    }

    std::string Play(int days) {
        int ends = 0;
        for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
            Earn();
            for (const platform::Time end : EndsOfDay()) {
                LeaveOpenOver(end);
                ++ends;
            }
        }
        for (int visits = 0; visits < 5; ++visits) Begin();
        EXPECT_TRUE(FindUnclaimedEvents().empty());
        EXPECT_TRUE(FindReachedEvents().empty());
        EXPECT_TRUE(FindUnclaimedSeasons().empty());
        EXPECT_TRUE(FindJourneyReward().empty());
        EXPECT_FALSE(RaceModeManager::Standing().HasReward());
        const auto& record = GameState::Player->record;
        return fmt::format("{} ends, {} rankings, {} seasons", ends, record.claimed_event_rewards_size(),
                           record.league_rewards_size());
    }

private:
    static constexpr backend::Id monday = 1'767'571'200 + 70 * 7 * 24 * 60 * 60 + 9 * 60 * 60;

    void TestBody() override {}
    static backend::Settings Rules() {
        backend::Settings settings = SettingsOfGame();
        settings.community = backend::ReadCommunity(std::filesystem::canonical(platform::AssetsFolder()).parent_path() /
                                                    "data/community");
        return settings;
    }
    void Rest() { engine->RunUntilIdle(Seconds(10)); } // a match that he has come upon never rests
    void Begin() {
        if (ServiceLocator::SimulationManager) ServiceLocator::SimulationManager->ForceSave();
        clock += backend::Id((platform::MainLoop::Get().RealTime() - std::exchange(began, {})).count());
        host.SetClockOffset(clock);
        Start();
        began = platform::MainLoop::Get().RealTime();
        GoHome();
    }
    /// Before his eyes.
    void PassUntil(platform::Time moment) {
        if (moment <= GameTime::Now()) return;
        platform::MainLoop::Get().AdvanceSuspended(Seconds(moment - GameTime::Now()));
        host.SetClockOffset(clock + backend::Id((platform::MainLoop::Get().RealTime() - began).count()));
        for (int frames = 0; frames < 60; ++frames) engine->Step(Seconds(.1));
        Rest();
    }
    void GoHome() {
        for (int i = 0; i < 20; ++i) {
            const auto* scene = ServiceLocator::UI->ActiveScene();
            const auto* screen = scene ? scene->GetActiveScreenView() : nullptr;
            if (!ServiceLocator::UI->IsDialogOpen() && screen && screen->Id() == "Home") break;
            ServiceLocator::UI->OnEscapePressed();
            Rest();
        }
        HomeEntries::Get().tabIsWanted("HOME", "test");
        Rest();
    }

    void Earn() {
        ServiceLocator::Leagues->AddPoints(random.Next(1, 400));
        for (const EventInstance& event : ServiceLocator::Events->GetActiveEvents())
            ServiceLocator::Events->ForceRegisterAndScore(event, random.Next(1, 60));
        ServiceLocator::WeekendPointsTourney->TryScore(random.Next(1, 200));
        WrapErrors(ServiceLocator::RaceMode->StartNewRace());
        WrapErrors(game::FeatureHooks::ScoreAchievements(game::SubmitTurn, {{game::CorrectLetters, random.Next(60)}}));
        for (int wins = random.Next(4); wins > 0; --wins)
            WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(
                ServiceLocator::DuelJourney->GetEventInstanceId(), true, false)));
        Rest();
    }

    /// The day's own, and those of all that runs.
    static std::set<platform::Time> EndsOfDay() {
        const auto now = GameTime::Now(), tomorrow = now + std::chrono::hours(24);
        std::set ends{platform::MomentOfLocalTime(platform::GetStartOfDay(platform::LocalTimeOf(tomorrow))),
                      GameLeagueManager::Service().SeasonEnd()};
        for (const EventInstance& event : ServiceLocator::Social->Events->Catalog()) ends.insert(event.EndsOn);
        std::erase_if(ends, [&](platform::Time end) { return end <= now || end > tomorrow; });
        return ends;
    }

    void LeaveOpenOver(platform::Time end) {
        PassUntil(end - std::chrono::minutes(2));
        GoHome();
        const std::string page = OpenAny();
        SCOPED_TRACE(fmt::format("{} over {}", page, platform::ToIsoText(end)));
        PassUntil(end + std::chrono::seconds(5));
        TouchAny();
        ASSERT_FALSE(MainGame::Instance->IsPanicked());
        GoHome();
    }
    std::string OpenAny() {
        std::vector<std::pair<std::string, std::function<void()>>> pages;
        for (const char* tab : {"LEAGUES", "EVENTS"})
            pages.emplace_back(tab, [tab] { HomeEntries::Get().tabIsWanted(tab, "test"); });
        for (const int feature : {FeatureDuelJourney, FeatureRaceMode, FeatureSurvivorMode, FeatureWeekendPointsTourney,
                                  FeatureProgressionQuest, FeatureDailyBrainChallenge})
            pages.emplace_back(std::to_string(feature), [feature] { HomeEntries::Get().Go(feature, "test"); });
        for (const EventInstance& event : ServiceLocator::Events->GetActiveEvents())
            if (!event.Presentation.HudIconPrefab.empty())
                pages.emplace_back(event.TemplateName, [event] { WrapErrors(OpenEvent(event)); });
        const auto& [name, open] = pages[std::size_t(random.Next(int(pages.size())))];
        open();
        Rest();
        return name;
    }
    void TouchAny() {
        const auto buttons = FindButtonsInReach();
        if (buttons.empty()) return;
        platform::Input::Get().Press(0, buttons[std::size_t(random.Next(int(buttons.size())))].middle);
        engine->Step();
        platform::Input::Get().Release(0);
        Rest();
    }

    Random random;
    backend::Id clock = 0;
    Seconds began{};
};

const Trial openPages("open_pages", 4, 30, [](int seed, int days) { return OpenPages(seed).Play(days); });

} // namespace
} // namespace client
