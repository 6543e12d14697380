#include "ads/videos/AdMediationManager.h"
#include "ads/videos/RewardedVideo.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "economy/crowns_chest/CrownsChestCarouselItem.h"
#include "levels/BoardGrid.h"
#include "lobby/home/LobbyScene.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/practice/PracticeStarter.h"
#include "modes/brain_challenge/BrainRules.h"
#include "progression/seasons/SampleSeason.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/UniversalGameConfiguration.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"
#include "ui/Sample.h"
#include "ui/tabs/TabButton.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> OpenHome(int matches) {
    for (int i = 0; i < matches; ++i) co_await PracticeStarter::Begin(PracticeStarter::ChosenDifficulty(), "sample");
    // Marks today's event dialog as shown, so that it does not cover the home screen.
    RecordEventPrompt();
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
}

/// An opponent in a sample match, and the scores.
struct SampleOpponent {
    const char *name, *picture;
    int playerScore, opponentScore, lastTurnScore;
    bool isOver = false;
};

/// Gives these opponents and scores to the practice matches, because samples run without the service.
void SetOpponents(const std::vector<SampleOpponent>& opponents) {
    const std::int64_t now = UnixNow();
    auto opponent = opponents.begin();
    for (auto& [id, match] : *GameState::Player->record.mutable_practice_matches()) {
        if (opponent == opponents.end()) return;
        match.set_opponent_name(opponent->name);
        match.set_opponent_icon(opponent->picture);
        match.set_turn_count(8);
        match.set_last_move_on(now - 3600 * (opponent - opponents.begin() + 1));
        if (opponent->isOver) match.set_status(std::string(MatchStatus_Complete));
        for (auto& side : *match.mutable_save_state()->mutable_players())
            side.set_score(side.player_id() == game::ComputerPlayerId ? opponent->opponentScore
                                                                      : opponent->playerScore);
        auto& turn = *match.mutable_save_state()->add_history();
        turn.set_player_id(game::ComputerPlayerId);
        turn.set_total_score(opponent->lastTurnScore);
        ++opponent;
    }
}

/// Opens the home screen of an active player, with matches against these opponents and a partly filled crowns chest.
platform::Task<void> OpenWithMatches(std::vector<SampleOpponent> opponents, int crowns) {
    for (std::size_t i = 0; i < opponents.size(); ++i) co_await PracticeStarter::Begin("Easy", "sample");
    SetOpponents(opponents);
    GameState::Player->record.set_daily_point_count(crowns);
    co_await OpenHome(0);
}

platform::Task<void> OpenMatch() {
    co_await OpenHome(0);
    co_await dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()).PlayNewMatch("sample");
}

/// Returns a function that prepares a player who has taken this many turns and has already seen the announcements of
/// all features.
auto AfterTurns(int turns) {
    return [turns](game::LivePlayer& player) {
        game::IncTurnsCompletedForFeatures(player, turns);
        player.record.set_turns_completed(turns);
        player.record.mutable_wordly_streak_state()->set_current_streak(turns / 4);
        // Without this flag, the game would reopen the first match.
        (*player.record.mutable_flags())[game::Flag_FTUEComplete] = 1;
        for (const int motd : {1010, 1011, 1020, 1021, 1030, 1031}) player.record.add_seen_motds(motd);
        (*player.record.mutable_flags())[game::BrainStartSeenFlag] = 1;
        game::MarkSeasonSeen(player);
        for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::Feature))
            (*player.record.mutable_ftue_unlocking_features_state()
                  ->mutable_new_dialog_seen_count_by_feature_etid())[record->entity_template_id()] = 1;
    };
}

/// Opens the home screen with four matches, of which one is over.
platform::Task<void> OpenWithEverything() {
    co_await OpenWithMatches({{"Rosalind", "Owl", 71, 66, 21},
                              {"Theo", "Robot", 12, 30, 14},
                              {"Juniper", "Rabbit", 102, 88, 9},
                              {"Marigold", "Fox", 93, 61, 5, true}},
                             10);
}

platform::Task<void> OpenEvents() {
    co_await OpenHome(1);
    HomeEntries::Get().tabRequested("EVENTS", "sample");
}

/// Shows cards of the carousel one below the other.
void StackCards(const std::vector<std::string>& layouts) {
    constexpr float height = 402;
    ServiceLocator::UI->ActiveScene()->node->SetActive(false);
    ServiceLocator::UI->SetBackground("UI/Looks/Sky");
    float row = float(layouts.size() - 1) / 2;
    for (const auto& layout : layouts)
        if (platform::Node* card = ServiceLocator::UI->AddHUDElement(layout))
            card->SetAnchoredPosition({0, row-- * height});
}

constexpr int cardsPerSample = 4; // the number of cards that fit on a tablet's screen
platform::Task<void> ShowCards(int page) {
    co_await OpenHome(0);
    const auto cards = HomeEntries::Get().FindAllVisible<HomeCard>();
    std::vector<std::string> layouts;
    for (int i = page * cardsPerSample; i < (page + 1) * cardsPerSample && i < std::ssize(cards); ++i)
        layouts.push_back(cards[std::size_t(i)]->layout);
    StackCards(layouts);
}

/// Shows two cards that are not always in the carousel: the one for guests, and the one for offers.
platform::Task<void> ShowOfferedCards() {
    co_await OpenHome(0);
    StackCards({"UI/Carousel/AccountCtaCarouselItem", "UI/Carousel/OfferCarouselItem"});
}

platform::Task<void> OpenWithTwoMatches() {
    return OpenWithMatches({{"Nikita", "Panda", 34, 28, 12}, {"Amelia", "Cat", 47, 52, 18}}, 4);
}

platform::Task<void> ShowBanner() {
    ServiceLocator::UniversalGameConfiguration->Init("{}");
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"universal_game_configuration", 1}})));
    co_await OpenWithTwoMatches();
    co_await platform::Wait(std::chrono::seconds(1));
}
platform::Task<void> ShowBannerOnBoard() {
    co_await ShowBanner();
    co_await dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()).PlayNewMatch("sample");
}

platform::Task<void> LoadNativeAds() {
    SimulateAds(); // shows the game's own sample ads, which are in the player's language
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"native_ads", 4}})));
    ServiceLocator::Ads->OnPlayerExperimentsLoaded();
    co_await platform::Wait(std::chrono::seconds(1));
}
platform::Task<void> ShowNativeAdAmongMatches() {
    co_await LoadNativeAds();
    co_await OpenWithTwoMatches();
}
platform::Task<void> ShowNativeAdCard() {
    co_await LoadNativeAds();
    auto* ad = ServiceLocator::UI->AddHUDElement("UI/Carousel/NativeAdCarouselItem");
    ad->SetAnchors({.5f, .5f}, {.5f, .5f});
}

/// Opens the home screen with the older design of the carousel.
platform::Task<void> OpenWithOldCarousel() {
    co_await Enqueue(game::CreateSetExperimentOverridesCommand({{"lobby_ui_01", 0}}));
    co_await OpenHome(1);
}

const Samples homeSamples("lobby",
                          {
                              {"Home-1-first-start", [] { return OpenHome(0); }},
                              {"Home-2-ten-turns", [] { return OpenHome(2); }, AfterTurns(10)},
                              {"Home-3-hundred-turns",
                               [] {
                                   return OpenWithMatches({{"Nikita", "Panda", 34, 28, 12},
                                                           {"Amelia", "Cat", 47, 52, 18},
                                                           {"Otto", "Bear", 8, 5, 5},
                                                           {"Pippa", "Frog", 61, 77, 6, true}},
                                                          8);
                               },
                               AfterTurns(100)},
                              {"Home-4-everything", &OpenWithEverything, AfterTurns(6000)},
                              {"Home-cards-1", [] { return ShowCards(0); }, AfterTurns(6000)},
                              {"Home-cards-2", [] { return ShowCards(1); }, AfterTurns(6000)},
                              {"Home-cards-3", [] { return ShowCards(2); }, AfterTurns(6000)},
                              {"Home-cards-4", [] { return ShowCards(3); }, AfterTurns(6000)},
                              {"Home-cards-offered", &ShowOfferedCards,
                               [](game::LivePlayer& player) { game::SetCounter(player, "MatchesStarted", 10); }},
                              {"Home-events", &OpenEvents, AfterTurns(200)},
                              {"Home-old-strip", &OpenWithOldCarousel, AfterTurns(100)},
                              {"Match", &OpenMatch},
                          });
const Samples adSamples("ads", {{"MainAdBanner", &ShowBanner, AfterTurns(10)},
                                {"MainAdBannerOnBoard", &ShowBannerOnBoard},
                                {"NativeAdCard", &ShowNativeAdCard},
                                {"NativeAdRow", &ShowNativeAdAmongMatches, AfterTurns(10)}});

} // namespace
} // namespace client
