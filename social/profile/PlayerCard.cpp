#include "social/profile/PlayerCard.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/PictureReports.h"
#include "services/social/SocialManager.h"
#include "social/friends/AddFriendWidget.h"
#include "social/friends/PeopleList.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/teams/TeamDialog.h"
#include "social/teams/TeamEmblem.h"
#include "social/teams/TeamInfoDialog.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/PlayerStats.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Seconds;
using platform::Task;

namespace {

std::string FormatPercent(float share) { return FormatNumber(std::int64_t(std::nearbyint(share * 100))) + "%"; }

/// Formats a number with up to two decimals, and a whole number with none.
std::string FormatAmount(float value) {
    const double amount = std::round(double(value) * 100) / 100;
    return amount == std::trunc(amount) ? FormatNumber(std::int64_t(amount)) : FormatPlainNumber(amount);
}

float DivideOrZero(int amount, int count) { return count < 1 ? 0 : float(amount) / float(count); }

using Stats = PlayerStatsByDifficulty;

struct StatsRow {
    const char* textKey; // a text key in the sheet "Embedded"
    std::function<float(const Stats&)> amount;
    bool showsTenths = false;
};
const std::vector<StatsRow>& GetTabRows() {
    static const std::vector<StatsRow> rows = {
        {"games_played", &Stats::GamesPlayed},
        {"games_won", &Stats::GamesWon},
        {"highest_score", &Stats::HighScore},
        {"average_score", &Stats::AverageScore},
        {"stats_bestturn", &Stats::BestTurn},
        {"average_points_per_turn", &Stats::AverageScorePerTurn},
        {"stats_averagelettersperturn",
         [](const Stats& stats) { return DivideOrZero(stats.TotalLetters, stats.TurnsSubmitted); }},
        {"average_words_per_game",
         [](const Stats& stats) { return DivideOrZero(stats.Finished.words, stats.GamesPlayed); }},
        {"average_bonus_squares",
         [](const Stats& stats) { return DivideOrZero(stats.Finished.bonusSquares, stats.GamesPlayed); }},
        {"current_win_streak", &Stats::CurWinStreak},
        {"highest_win_streak", &Stats::MaxWinStreak}};
    return rows;
}
/// The rows of PlayerStatsDialog, the old design of the card.
const std::vector<StatsRow>& GetGridRows() {
    static const std::vector<StatsRow> rows = {
        {"games_played", &Stats::GamesPlayed},
        {"games_won", &Stats::GamesWon},
        {"highest_score", &Stats::HighScore},
        {"average_score", &Stats::AverageScore},

        {"stats_bestturn", &Stats::BestTurn},
        {"stats_perfectturns", &Stats::PerfectRounds},
        {"stats_averageturn", &Stats::AverageScorePerTurn},
        {"average_points_per_turn",
         [](const Stats& stats) { return DivideOrZero(stats.TotalPoints, stats.Finished.turns); }, true},
        {"stats_averagelettersperturn",
         [](const Stats& stats) { return DivideOrZero(stats.TotalLetters, stats.TurnsSubmitted); }, true},

        {"versus_points", &Stats::TotalPoints},
        {"stats_wordscompleted", &Stats::TotalWordsCompleted},
        {"average_words_per_game",
         [](const Stats& stats) { return std::nearbyint(DivideOrZero(stats.Finished.words, stats.GamesPlayed)); }},
        {"stats_lettersplaced", &Stats::TotalLetters},
        {"stats_bonussquares", &Stats::TotalBonusSquares},
        {"average_bonus_squares",
         [](const Stats& stats) { return DivideOrZero(stats.Finished.bonusSquares, stats.GamesPlayed); }, true},

        {"current_win_streak", &Stats::CurWinStreak},
        {"highest_win_streak", &Stats::MaxWinStreak}};
    return rows;
}

} // namespace

// --- Common to both designs

void PlayerCard::Rate::Describe(platform::Description& d) { d.Bind<&Rate::label, &Rate::image>(); }

void PlayerCard::Rate::Show(float value) const {
    const float share = std::clamp(value, 0.f, 1.f);
    label->SetText(value < 0 ? Loc::alize(game::General, "not_available") : FormatPercent(value));
    image->fillAmount = 0;
    platform::FillTo(*image, share, {.length = Seconds(.5 * double(share)), .delay = Seconds(.2)});
}

void PlayerCard::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&PlayerCard::playerProfile, &PlayerCard::nameLabel, &PlayerCard::joinedOnLabel, &PlayerCard::editButton,
           &PlayerCard::bossesButton, &PlayerCard::bossesBadge, &PlayerCard::travelsButton, &PlayerCard::travelsBadge,
           &PlayerCard::OnBossesClicked, &PlayerCard::OnTravelsClicked, &PlayerCard::blockButton,
           &PlayerCard::reportButton, &PlayerCard::actions, &PlayerCard::friendWidget, &PlayerCard::difficultyNames,
           &PlayerCard::winRates, &PlayerCard::perfectRates, &PlayerCard::teamEmblem, &PlayerCard::OnTeamClicked,
           &PlayerCard::OnEditClicked, &PlayerCard::OnBlockPlayerClicked, &PlayerCard::OnReportClicked>();
    d.Optional<&PlayerCard::trophyButton, &PlayerCard::OnTrophyRoomClicked>();
}

Task<bool> PlayerCard::Display(PlayerProfile profile) {
    if (profile.PlayerId <= 0) { // the player's own profile, if the player has never been online
        profile.PlayerId = GameState::Player->record.id();
        profile.ScreenName = Loc::alize(game::Embedded, "you");
    }
    auto stats = PlayerStatsGenerator::LoadStats(profile);
    if (!stats)
        return AlertDialog::Display(Loc::alize(game::General, "missing_stats_header"),
                                    Loc::alize(game::General, "missing_stats_body"));
    auto parameters = std::make_shared<PlayerCardParams>();
    parameters->AssetName = GetExperimentVariant(ExperimentNames::FaqRedesign) > 0
                                ? "UI/Dialogs/PlayerStats/PlayerProfileDialog"
                                : "UI/Dialogs/PlayerStats/PlayerStats";
    parameters->Stats = std::move(*stats);
    return ShowForAnswer(std::move(parameters));
}

void PlayerCard::Show() {
    answer = true;
    const PlayerProfile& profile = Profile();
    const bool isMe = profile.IsMe();
    WrapErrors(isMe ? playerProfile->InitAsMe() : playerProfile->InitAsOther(profile));
    nameLabel->SetText(GetDisplayName(profile));
    nameLabel->UseCosmeticName(GetNameStyle(profile));
    teamEmblem->LoadEmblem(profile, isMe); // the player's own card shows it even without a team: a tap lists teams
    joinedOnLabel->SetText(
        Loc::alize(game::General, "statsdialog_joinedon", {{"date", FormatShortDate(ToLocalTime(Stats().JoinDate))}}));
    const auto& social = ServiceLocator::Social;
    if (social)
        social->OnOtherProfileUpdated.Add(*this, [this](const PlayerProfile& updated) {
            if (updated.PlayerId == Profile().PlayerId) nameLabel->SetText(GetDisplayName(updated));
        });
    const auto myMatchData = social && social->Matches ? social->Matches->Me() : std::nullopt;
    editButton->SetActive(isMe && !HomeEntries::Get().isMatchShown()); // the profile cannot be edited during a match
    const auto showCollectionButton = [&](const Collection& collection, platform::Node& button, platform::Node& badge) {
        button.SetActive(collection.IsShown && collection.IsShown(profile));
        badge.SetActive(isMe && button.IsActive() && collection.HasUnseenItems());
    };
    showCollectionButton(Bosses, *bossesButton, *bossesBadge);
    showCollectionButton(Travels, *travelsButton, *travelsBadge);
    blockButton->SetActive(!isMe && myMatchData && !myMatchData->IsBlocked(profile.PlayerId));
    reportButton->SetActive(ShouldShowReportButton());
    SafeSetActive(trophyButton, ShowTrophies && HasTrophies());
    actions->SetActive(blockButton->IsActive() || reportButton->IsActive() ||
                       (trophyButton && trophyButton->IsActive()));
    if (isMe) {
        friendWidget->Hide();
    } else {
        friendWidget->Init(profile.PlayerId, "player_profile", true);
        friendWidget->OnAddFriendPlayingNow = [this] { Close(); };
    }
    const auto& difficulties = PlayerStatsGenerator::Difficulties;
    for (std::size_t i = 0; i < difficultyNames.size(); ++i)
        difficultyNames[i]->SetText(Loc::Difficulty(difficulties[i % difficulties.size()]));
    for (std::size_t i = 0; i < difficulties.size(); ++i) {
        const auto& stats = Stats().PerDifficultyStats.at(difficulties[i]);
        if (i < winRates.size()) winRates[i].Show(stats.HasStats ? stats.WinRate : -1);
        if (i < perfectRates.size()) perfectRates[i].Show(stats.HasStats ? stats.PerfectRoundRate : -1);
    }
}

bool PlayerCard::ShouldShowReportButton() const {
    const PlayerProfile& profile = Profile();
    return Feature::IsUnlocked(game::KnownETs::FeatureCustomProfilePic) && !profile.IsMe() &&
           !Contains(GameState::Player->record.profile_pictures_reported(), profile.PlayerId) &&
           profile.CosmeticAvatarId < 1 && profile.AvatarUrl == "profile_picture" &&
           profile.CanUseUploadedProfilePicture();
}

void PlayerCard::Open(const Collection& collection) {
    const PlayerProfile profile = Profile();
    Close();
    collection.Open(profile);
}

void PlayerCard::OnEditClicked() {
    Close();
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureCosmeticAvatars, "player_stats");
}

void PlayerCard::OnTrophyRoomClicked() { ShowTrophies(Profile()); }

void PlayerCard::OnTeamClicked() {
    if (!Profile().IsMe()) return WrapErrors(TeamInfoDialog::Display(Profile().GuildId));
    Close();
    if (!ServiceLocator::UI->FindDialog<TeamDialog>()) // the team dialog may already be open underneath the card
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureTeams, "player_stats");
}

Task<void> PlayerCard::Block() {
    const ReentrancyGuard guard(isBusy);
    if (guard && co_await BlockPlayer(Profile())) Close();
}

Task<void> PlayerCard::Report() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    co_await ReportProfilePicture(Profile().PlayerId);
    co_await AlertDialog::Display(Loc::alize(game::General, "report_picture_header"),
                                  Loc::alize(game::General, "report_picture_body"), {}, true);
    Show();
}

// --- The new design

void PlayerProfileDialog::Describe(platform::Description& d) {
    PlayerCard::Describe(d);
    d.Bind<&PlayerProfileDialog::statsTabs, &PlayerProfileDialog::statsNames, &PlayerProfileDialog::statsAmounts,
           &PlayerProfileDialog::OnStatsTabClicked>();
}

void PlayerProfileDialog::Show() {
    PlayerCard::Show();
    OnStatsTabClicked(0);
}

void PlayerProfileDialog::OnStatsTabClicked(int index) {
    for (int i = 0; i < int(statsTabs.size()); ++i) statsTabs[i]->SetState(i == index ? "selected" : "not_selected");
    const auto& stats = Stats().PerDifficultyStats.at(PlayerStatsGenerator::Difficulties.at(std::size_t(index)));
    const auto& rows = GetTabRows();
    for (std::size_t i = 0; i < std::min({rows.size(), statsNames.size(), statsAmounts.size()}); ++i) {
        statsNames[i]->SetText(Loc::alize(game::Embedded, rows[i].textKey));
        statsAmounts[i]->SetText(FormatAmount(rows[i].amount(stats)));
    }
}

// --- The old design

void PlayerStatsDialog::Describe(platform::Description& d) {
    PlayerCard::Describe(d);
    d.Bind<&PlayerStatsDialog::ELOLabel, &PlayerStatsDialog::gridNames, &PlayerStatsDialog::gridAmounts,
           &PlayerStatsDialog::grid, &PlayerStatsDialog::TabSection, &PlayerStatsDialog::versusButton,
           &PlayerStatsDialog::versusNames, &PlayerStatsDialog::myVersus, &PlayerStatsDialog::theirVersus,
           &PlayerStatsDialog::OnVersusClicked>();
}

void PlayerStatsDialog::Show() {
    if (Profile().IsDeleted) return Close();
    PlayerCard::Show();
    ELOLabel->SetText(FormatNumber(Stats().Elo));
    const auto& rows = GetGridRows();
    constexpr std::size_t columns = PlayerStatsGenerator::Difficulties.size();
    for (std::size_t row = 0; row < std::min(rows.size(), gridNames.size()); ++row) {
        gridNames[row]->SetText(Loc::alize(game::Embedded, rows[row].textKey));
        for (std::size_t column = 0; column < columns; ++column) {
            const auto& stats = Stats().PerDifficultyStats.at(PlayerStatsGenerator::Difficulties[column]);
            const bool hasPlayed = stats.HasStats && stats.TurnsSubmitted > 0 && stats.GamesPlayed > 0;
            const float amount = hasPlayed ? rows[row].amount(stats) : 0;
            gridAmounts.at(row * columns + column)
                ->SetText(!hasPlayed              ? ""
                          : rows[row].showsTenths ? FormatTenths(amount)
                                                  : FormatAmount(amount));
        }
    }
    ShowVersus();
}

void PlayerStatsDialog::ShowVersus() {
    ShowTab(false);
    versusButton->SetActive(Stats().VersusStats.has_value());
    if (!Stats().VersusStats) return;
    const game::PlayerStatistics &mine = Stats().VersusStats->my_stats(), &theirs = Stats().VersusStats->their_stats();
    const int matchCount = std::max(1, mine.games_played());
    const struct {
        const char* textKey;
        std::string mine, theirs;
    } rows[] = {{nullptr, Loc::alize(game::Embedded, "you"), GetDisplayName(Profile())},
                {"stats_quibbletsscore", FormatNumber(GameState::Player->record.my_elo()), FormatNumber(Stats().Elo)},
                {"versus_win_rate", FormatPercent(DivideOrZero(mine.games_won(), matchCount)),
                 FormatPercent(DivideOrZero(theirs.games_won(), matchCount))},
                {"games_won", FormatNumber(mine.games_won()), FormatNumber(theirs.games_won())},
                {"versus_lost", FormatNumber(mine.games_lost()), FormatNumber(theirs.games_lost())},
                {"versus_drawn", FormatNumber(mine.games_tied()), FormatNumber(theirs.games_tied())},
                {"games_played", FormatNumber(mine.games_played()), FormatNumber(theirs.games_played())},
                {"average_score", FormatNumber(mine.total_points_won() / matchCount),
                 FormatNumber(theirs.total_points_won() / matchCount)}};
    for (std::size_t i = 0; i < std::min(std::size(rows), versusNames.size()); ++i) {
        versusNames[i]->SetText(rows[i].textKey ? Loc::alize(game::Embedded, rows[i].textKey) : "");
        myVersus.at(i)->SetText(rows[i].mine);
        theirVersus.at(i)->SetText(rows[i].theirs);
    }
}

// --- Matches against a friend

void PlayerVsStatsDialog::StatItem::Describe(platform::Description& d) {
    d.Bind<&StatItem::nameLabel, &StatItem::myLabel, &StatItem::theirLabel, &StatItem::upArrow, &StatItem::downArrow>();
}

void PlayerVsStatsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&PlayerVsStatsDialog::playerProfile, &PlayerVsStatsDialog::myProfile, &PlayerVsStatsDialog::nameLabel,
           &PlayerVsStatsDialog::matchesPlayedLabel, &PlayerVsStatsDialog::items>();
}

Task<bool> PlayerVsStatsDialog::Display(PlayerProfile profile) {
    auto parameters = std::make_shared<PlayerCardParams>();
    parameters->AssetName = "UI/Dialogs/PlayerStats/PlayerVsStatsDialog";
    parameters->Stats.SourceProfile = std::move(profile);
    return ShowForAnswer(std::move(parameters));
}

void PlayerVsStatsDialog::Show() {
    answer = true;
    const PlayerProfile& profile = ParametersAs<PlayerCardParams>().Stats.SourceProfile;
    WrapErrors(playerProfile->InitAsOther(profile));
    WrapErrors(myProfile->InitAsMe());
    nameLabel->SetText(GetDisplayName(profile));
    const auto versus = game::GetVersusStats(GameState::Player->record, profile.PlayerId);
    const auto& [mine, theirs] = std::pair(versus ? versus->my_stats() : game::PlayerStatistics(),
                                           versus ? versus->their_stats() : game::PlayerStatistics());
    matchesPlayedLabel->SetText(
        Loc::alize(game::General, "versus_matches", {{"count", FormatNumber(mine.games_played())}}));
    using Statistics = game::PlayerStatistics;
    const std::pair<const char*, int (Statistics::*)() const> rows[] = {
        {"games_won", &Statistics::games_won},
        {"highest_score", &Statistics::best_game_to_date},
        {"stats_bestturn", &Statistics::best_turn_to_date},
        {"stats_perfectturns", &Statistics::perfect_turns_submitted},
        {"versus_points", &Statistics::total_points_won}};
    for (std::size_t i = 0; i < std::min(std::size(rows), items.size()); ++i) {
        const auto& [textKey, getAmount] = rows[i];
        const int myAmount = (mine.*getAmount)(), theirAmount = (theirs.*getAmount)();
        items[i].nameLabel->SetText(Loc::alize(game::Embedded, textKey));
        items[i].myLabel->SetText(FormatNumber(myAmount));
        items[i].theirLabel->SetText(FormatNumber(theirAmount));
        items[i].upArrow->SetActive(myAmount > theirAmount);
        items[i].downArrow->SetActive(myAmount < theirAmount);
    }
}

} // namespace client
