// Checks that a page still works if an event or a season ends while the page is open.
#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "game/ClickableButtons.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "modes/duel_journey/DuelJourneyDialogs.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/SeasonPrizes.h"
#include "modes/quest/ProgressionQuestManager.h"
#include "modes/race/RaceModeManager.h"
#include "modes/tourney/WeekendPointsTourneyManager.h"
#include "platform/core/Dates.h"
#include "platform/input/Input.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/BaseDialog.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

namespace {

using platform::Seconds;
using namespace game::KnownETs;

class OpenPages : protected TestService, public GameTest {
public:
    explicit OpenPages(int seed) : TestService(SettingsWithCommunity()), random(seed) {
        host.Do([this](backend::Service& service) { clockOffset = startTime - service.GetContext().Now(); });
        SaveAndRestart();
        UnlockByTurns(1000);
        game::SetCounter(*GameState::Player, "MatchesStarted", 200);
        (*GameState::Player->record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 1;
        GiveCoins(500);
        SaveAndRestart();
    }

    std::string Play(int days) {
        int ends = 0;
        for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
            EarnPoints();
            for (const platform::Time end : FindEndTimes()) {
                KeepPageOpenPast(end);
                ++ends;
            }
        }
        for (int restarts = 0; restarts < 5; ++restarts) SaveAndRestart();
        EXPECT_TRUE(FindUnclaimedEvents().empty());
        EXPECT_TRUE(FindEventsWithUnclaimedGoals().empty());
        EXPECT_TRUE(FindUnclaimedSeasons().empty());
        EXPECT_TRUE(FindJourneyReward().empty());
        EXPECT_FALSE(RaceModeManager::Standing().HasReward());
        const auto& record = GameState::Player->record;
        return fmt::format("{} deadlines passed, {} long absences, {} pages, {} rankings, {} seasons", ends, absences,
                           std::ranges::count_if(visits | std::views::values, std::identity()),
                           record.claimed_event_rewards_size(), record.league_rewards_size());
    }

private:
    static constexpr backend::Id startTime = 1'767'571'200 + 70 * 7 * 24 * 60 * 60 + 9 * 60 * 60;

    void TestBody() override {}
    // Limited to 10 seconds, since the game never becomes idle while a match is open.
    void TryRunUntilIdle() { engine->RunUntilIdle(Seconds(10)); }
    void SaveAndRestart() {
        if (ServiceLocator::SimulationManager) ServiceLocator::SimulationManager->ForceSave();
        clockOffset += backend::Id((platform::MainLoop::Get().RealTime() - std::exchange(lastClockUpdate, {})).count());
        host.SetClockOffset(clockOffset);
        Start();
        lastClockUpdate = platform::MainLoop::Get().RealTime();
        GoHome();
    }
    /// Advances the time to `moment`. If `isAway` is true, the game is suspended meanwhile.
    void PassUntil(platform::Time moment, bool isAway = false) {
        const Seconds remaining(moment - GameTime::Now());
        if (remaining <= Seconds(0)) return;
        if (isAway) {
            engine->Pause();
            engine->Resume(remaining);
            ExpectOldGameUnchanged();
        } else {
            platform::MainLoop::Get().AdvanceSuspended(remaining);
        }
        host.SetClockOffset(clockOffset +
                            backend::Id((platform::MainLoop::Get().RealTime() - lastClockUpdate).count()));
        for (int frames = 0; frames < 60; ++frames) engine->Step(Seconds(.1));
        TryRunUntilIdle();
    }
    /// After a restart, checks that the previous instance of the game no longer changes the player's record. Otherwise,
    /// a reward could be claimed twice.
    void ExpectOldGameUnchanged() {
        if (!GameState::IsRestarting) return;
        const std::shared_ptr previousPlayer = GameState::Player;
        const std::string recordBefore = previousPlayer->record.SerializeAsString();
        engine->Step();
        EXPECT_TRUE(previousPlayer->record.SerializeAsString() == recordBefore);
        ++absences;
    }
    void GoHome() {
        for (int i = 0; i < 20; ++i) {
            const auto* scene = ServiceLocator::UI->ActiveScene();
            const auto* screen = scene ? scene->GetActiveScreenView() : nullptr;
            if (!ServiceLocator::UI->IsDialogOpen() && screen && screen->Id() == "Home") break;
            if (driver.IsShown("DuelJourneyConceedMatchDialog")) {
                driver.Tap("concede"); // concedes, since the back key would return to the match
                TryRunUntilIdle();
                continue;
            }
            ServiceLocator::UI->OnEscapePressed();
            TryRunUntilIdle();
        }
        HomeEntries::Get().tabRequested("HOME", "test");
        TryRunUntilIdle();
    }

    void EarnPoints() {
        ServiceLocator::Leagues->AddPoints(random.Next(1, 400));
        for (const EventInstance& event : ServiceLocator::Events->GetActiveEvents())
            ServiceLocator::Events->ForceRegisterAndScore(event, random.Next(1, 60));
        ServiceLocator::WeekendPointsTourney->TryScore(random.Next(1, 200));
        WrapErrors(ServiceLocator::RaceMode->StartNewRace());
        WrapErrors(game::FeatureHooks::ScoreAchievements(game::SubmitTurn, {{game::CorrectLetters, random.Next(60)}}));
        for (int duels = random.Next(5); duels > 0; --duels)
            WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(
                ServiceLocator::DuelJourney->GetEventInstanceId(), random.Next(3) > 0, false)));
        WrapErrors(Enqueue(game::CreateStartProgressionQuestRoundCommand()));
        for (int levels = random.Next(3); levels > 0; --levels)
            WrapErrors(Enqueue(game::CreateProgressionQuestLevelFinishedCommand(random.Next(3) > 0)));
        TryRunUntilIdle();
    }

    /// Returns the next midnight and the ends of all events, races, rounds and seasons within the next 24 hours.
    static std::set<platform::Time> FindEndTimes() {
        const auto now = GameTime::Now(), tomorrow = now + std::chrono::hours(24);
        std::set ends{platform::FromLocalTime(platform::GetStartOfDay(platform::ToLocalTime(tomorrow))),
                      GameLeagueManager::Service().SeasonEnd()};
        for (const EventInstance& event : ServiceLocator::Social->Events->Catalog()) ends.insert(event.EndsOn);
        ends.insert(RaceModeManager::Standing().EndsAt);
        ends.insert(game::ToTime(ServiceLocator::ProgressionQuest->GetState().round_ends_at()));
        std::erase_if(ends, [&](platform::Time end) { return end <= now || end > tomorrow; });
        // If some ends are less than a minute apart, keeps only the last of them.
        for (auto end = ends.begin(); end != ends.end();) {
            const auto next = std::next(end);
            end = next != ends.end() && *next - *end < std::chrono::minutes(1) ? ends.erase(end) : next;
        }
        return ends;
    }

    struct Entrance {
        std::string name;
        std::function<void()> open;
    };
    /// Returns functions that open the pages of the home screen, of all unlocked features and of all running events.
    static std::vector<Entrance> FindEntrances() {
        std::vector<Entrance> entrances{
            {"collection", [] { ServiceLocator::UI->ActiveScene()->ShowScreen("CollectionsView"); }},
            {"word of the day", [] { ServiceLocator::UI->ActiveScene()->ShowScreen("WordlyLeaderboardView"); }}};
        for (const char* tab : {"HOME", "ACHIEVEMENTS", "LEAGUES", "EVENTS", "REWARDPASS"})
            entrances.push_back({tab, [tab] { HomeEntries::Get().tabRequested(tab, "test"); }});
        for (const auto* feature : GameState::Player->Templates().GetEntityTemplatesByTag(game::Feature))
            if (const int etid = feature->entity_template_id(); Feature::IsUnlocked(etid))
                if (HomeEntries::Get().HasDestination(etid))
                    entrances.push_back({ET::GetName(etid), [etid] { HomeEntries::Get().OpenFeature(etid, "test"); }});
        for (const EventInstance& event : ServiceLocator::Events->GetActiveEvents())
            if (!event.Presentation.HudIconPrefab.empty())
                entrances.push_back({event.TemplateName, [event] { WrapErrors(OpenEvent(event)); }});
        return entrances;
    }

    /// Keeps a page open past `end`, then taps one of its buttons. The tap must have an effect, unless the same button
    /// has none on a newly opened page either.
    void KeepPageOpenPast(platform::Time end) {
        PassUntil(end - std::chrono::minutes(2));
        GoHome();
        auto entrances = FindEntrances();
        Shuffle(entrances, random);
        const Entrance entrance = *std::ranges::min_element(
            entrances, {}, [this](const Entrance& entrance) { return visits[entrance.name]; });
        ++visits[entrance.name];
        entrance.open();
        TryRunUntilIdle();
        std::vector<std::string> tappedButtons;
        for (int steps = random.Next(4); steps > 0; --steps) tappedButtons.push_back(TapRandomButton());
        SCOPED_TRACE(fmt::format("{} {} over {}", entrance.name, tappedButtons, platform::ToIsoText(end)));
        const int disruption = random.Next(5);
        if (disruption == 1) host.FailAfter(0, 503);
        PassUntil(end + (disruption == 3 ? std::chrono::minutes(20) : std::chrono::seconds(5)),
                  disruption == 2 || disruption == 3);
        if (disruption == 3) return GoHome();
        for (const std::string& time : FindExpiredCountdowns()) ADD_FAILURE() << "expired countdown: " << time;

        std::string button;
        const bool hadNoEffect = !HasEffect([&] { button = TapRandomButton(); });
        host.Recover();
        ASSERT_FALSE(MainGame::Instance->IsPanicked());
        GoHome();
        if (!hadNoEffect) return;
        entrance.open();
        TryRunUntilIdle();
        for (const std::string& name : tappedButtons) TapButton(name);
        const std::string page = CurrentPage();
        TapButton(button);
        EXPECT_EQ(CurrentPage(), page) << button << " did nothing on a page that was open when the event ended";
        GoHome();
    }
    /// Whether a text changes or a command runs during the tap. These may have other causes, so the result can be true
    /// for a tap without effect.
    static bool HasEffect(const std::function<void()>& tap) {
        const auto textsBefore = ReadTexts();
        const auto listener = std::make_shared<platform::Object>();
        bool didCommandsRun = false;
        HomeEntries::Get().changed.Add(*listener, [&] { didCommandsRun = true; });
        tap();
        return didCommandsRun || ReadTexts() != textsBefore;
    }
    /// Returns the names of the current page and of all open dialogs.
    static std::string CurrentPage() {
        const auto* screen = ServiceLocator::UI->ActiveScene()->GetActiveScreenView();
        std::string names(screen ? screen->Id() : "");
        for (const platform::Node* root : platform::Engine::Get().Roots())
            for (const auto* dialog : root->GetAllBelow<BaseDialog>())
                if (dialog->node->IsActiveInTree()) names += fmt::format(" {}", dialog->node->Name());
        return names;
    }
    /// Returns labels whose countdown has ended but is still shown: "00:00:00", or a text in which the time is missing.
    /// Countdowns of a page below an open dialog may stay at zero.
    static std::vector<std::string> FindExpiredCountdowns() {
        std::vector<std::string> found;
        for (const platform::Node* root : platform::Engine::Get().Roots())
            for (const auto* label : root->GetAllBelow<TimeLeftLabel>()) {
                const auto* text = label->node->GetBelow<platform::Text>();
                const bool isCovered = ServiceLocator::UI->IsDialogOpen() && !label->node->GetUpwards<BaseDialog>();
                if (!text || !text->node->IsActiveInTree()) continue;
                const std::string& shownText = text->GetText();
                if (shownText.starts_with(' ') || shownText.ends_with(' ') ||
                    (shownText.contains("00:00:00") && !isCovered))
                    found.push_back(label->node->Path() + ": " + shownText);
            }
        return found;
    }
    /// Returns all texts on the screen, each after the path of its node, without any digits.
    static std::set<std::string> ReadTexts() {
        std::set<std::string> texts;
        for (const platform::Node* root : platform::Engine::Get().Roots())
            for (const auto* text : root->GetAllBelow<platform::Text>()) {
                if (!text->node->IsActiveInTree()) continue;
                std::string shownText = text->node->Path() + ": " + text->GetText();
                std::erase_if(shownText, [](unsigned char c) { return std::isdigit(c); });
                texts.insert(std::move(shownText));
            }
        return texts;
    }

    /// Returns the positions of all buttons that can be tapped. The key is the button's path with a number, which
    /// distinguishes buttons with the same path.
    static std::map<std::string, platform::Vec2> FindButtons() {
        std::map<std::string, platform::Vec2> found;
        std::map<std::string, int> countsByPath;
        for (const auto& [button, center] : FindClickableButtons()) {
            const std::string path = button->node->Path();
            found.emplace(fmt::format("{}#{}", path, ++countsByPath[path]), center);
        }
        return found;
    }
    std::string TapRandomButton() {
        const auto buttons = FindButtons();
        if (buttons.empty()) return "";
        const auto& [name, center] = *std::next(buttons.begin(), random.Next(int(buttons.size())));
        Press(center);
        return name;
    }
    void TapButton(const std::string& name) {
        const auto buttons = FindButtons();
        if (const auto found = buttons.find(name); found != buttons.end()) Press(found->second);
    }
    void Press(platform::Vec2 position) {
        platform::Input& input = platform::Input::Get();
        do engine->Step();
        while (input.IsIgnoringTaps(position));
        input.Press(0, position);
        engine->Step();
        input.Release(0);
        TryRunUntilIdle();
    }

    std::map<std::string, int> visits;
    int absences = 0;
    Random random;
    backend::Id clockOffset = 0;
    Seconds lastClockUpdate{};
};

const Trial openPages("open_pages", 2, 30, [](int seed, int days) { return OpenPages(seed).Play(days); });

} // namespace
} // namespace client
