#include "progression/trophy_room/TrophyRoom.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/SeededRandom.h"
#include "content/KnownETs.h"
#include "progression/achievements/AchievementsManager.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerCard.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

namespace {

constexpr const char* screenId = "AchievementTrophyRoomView";

std::string NewFlagOf(int etid) { return fmt::format("{}_trophyroom", etid); }

game::OpenGoals Achievements() {
    const auto& manager = ServiceLocator::Achievements;
    return manager && GameState::Player ? manager->GetActiveNormalAchievements() : game::OpenGoals();
}

int TierCountOf(const game::EntityTemplate& goal) { return goal.components().achievement().tiers_size(); }

/// Whether the profile belongs to the player. While offline, the player's own profile may have no id yet.
bool IsMine(const PlayerProfile& profile) { return profile.PlayerId <= 0 || profile.IsMe(); }

struct TrophyData : GridCellData {
    client::Trophy Trophy;
    bool IsMine = false;
};

} // namespace

int CountNewTrophies() {
    return int(std::ranges::count_if(Achievements(), [](const auto* goal) {
        return game::CheckFlag(*GameState::Player, NewFlagOf(goal->entity_template_id()));
    }));
}

void ShowMyTrophyRoom() {
    if (auto* scene = ServiceLocator::UI->ActiveScene()) scene->ShowScreen(screenId);
}

// --- The trophies of a player

TrophyShelf TrophiesOf(const PlayerProfile& profile) {
    const game::LivePlayer& player = *GameState::Player;
    const int completedDailyGoals =
        game::GetCounterValue(player, fmt::format("{}_completed", game::KnownETs::AchievementGroupDaily));
    TrophyShelf shelf{.DailyGoals = IsMine(profile) ? completedDailyGoals : profile.DailyAchievementCount};
    Random random{std::int32_t(profile.PlayerId)};
    // A bot has about as many completed daily goals as the player.
    if (profile.IsBot && !IsMine(profile))
        shelf.DailyGoals = std::max(0, completedDailyGoals + random.Next(1, 21) - 10);
    for (const auto* goal : Achievements()) {
        const int etid = goal->entity_template_id(), tiers = TierCountOf(*goal);
        Trophy trophy{.Etid = etid};
        if (IsMine(profile)) {
            trophy.Tier = game::TrackOf(player, *goal, GameTime::Now()).ClaimedTiers;
            trophy.IsNew = game::CheckFlag(player, NewFlagOf(etid));
        } else if (profile.IsBot) {
            if (random.Next(0, 100) >= 26) trophy.Tier = random.Next(1, std::max(2, tiers));
        } else if (const auto tierEntry = profile.AchievementTiers.find(std::to_string(etid));
                   tierEntry != profile.AchievementTiers.end())
            trophy.Tier = std::clamp(tierEntry->second, 0, tiers);
        shelf.Trophies.push_back(trophy);
    }
    return shelf;
}

void TrophyRoom::Describe(platform::Description& d) {
    d.Bind<&TrophyRoom::scrollingGridView, &TrophyRoom::playerProfile, &TrophyRoom::dailyGoalsLabel>();
}

void TrophyRoom::Setup(const PlayerProfile& profile, const std::string& source) {
    const bool isMine = IsMine(profile);
    WrapErrors(isMine ? playerProfile->InitAsMe() : playerProfile->InitAsOther(profile));
    const TrophyShelf shelf = TrophiesOf(profile);
    dailyGoalsLabel->SetText(FormatNumber(shelf.DailyGoals));
    GridItems items;
    std::vector<game::PlayerCommand> markSeenCommands;
    for (const Trophy& trophy : shelf.Trophies) {
        auto item = std::make_shared<TrophyData>();
        item->Trophy = trophy;
        item->IsMine = isMine;
        items.push_back(std::move(item));
        if (trophy.IsNew) markSeenCommands.push_back(game::CreateSetFlagCommand(NewFlagOf(trophy.Etid), 0));
    }
    scrollingGridView->Init();
    scrollingGridView->Populate(std::move(items));
    if (!markSeenCommands.empty()) WrapErrors(EnqueueTogether(std::move(markSeenCommands)));
    Stats::Count(StatsAction::achievements_view_trophy_room, {{StatsProp::source, source}});
}

// --- One trophy

void TrophyCell::Describe(platform::Description& d) {
    using Cell = TrophyCell;
    d.Bind<&Cell::stateSwitch, &Cell::nameLabel, &Cell::iconImage, &Cell::OnClicked>();
    d.Optional<&Cell::newFlagObject, &Cell::tierDots, &Cell::tierBanners, &Cell::tooltip>();
}

void TrophyCell::OnNewDataReceived() {
    const Trophy& trophy = DataAs<TrophyData>().Trophy;
    const auto* goal = ET::Get(trophy.Etid);
    if (tooltip) tooltip->Hide();
    stateSwitch->SetState(trophy.Tier > 0 && goal ? "active" : "empty");
    if (!goal) return;
    const int tiers = TierCountOf(*goal);
    const auto& presentation = goal->components().achievement().presentation();
    nameLabel->SetText(Loc::alize(presentation.name()));
    SafeSetActive(newFlagObject, trophy.IsNew);
    if (presentation.has_icon()) SetIcon(iconImage, presentation.icon());
    for (int i = 0; i < int(tierDots.size()); ++i) {
        tierDots[std::size_t(i)]->node->SetActive(i < tiers);
        tierDots[std::size_t(i)]->Toggle(i < trophy.Tier);
    }
    SafeSetActive(tierBanners, false);
    const int banner = std::min(tiers == 1 ? int(tierBanners.size()) : trophy.Tier, int(tierBanners.size()));
    if (trophy.Tier > 0 && banner > 0) SafeSetActive(tierBanners[std::size_t(banner) - 1], true);
}

void TrophyCell::OnClicked() {
    const auto& data = DataAs<TrophyData>();
    const auto* goal = ET::Get(data.Trophy.Etid);
    if (!data.IsMine || !tooltip || !goal) return;
    const bool isComplete = game::TrackOf(*GameState::Player, *goal, GameTime::Now()).IsComplete();
    tooltip->Show(isComplete ? Loc::alize("achievement_is_complete") : DescribeGoal(*goal));
}

// --- Page and dialog

void AchievementsTrophyRoomView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&AchievementsTrophyRoomView::view>();
}

platform::Task<void> AchievementsTrophyRoomView::OnAboutToShow(std::shared_ptr<BaseScreenViewParams>) {
    if (ServiceLocator::Social) view->Setup(ServiceLocator::Social->Me(), "achievements");
    co_return;
}

platform::Task<bool> AchievementsTrophyRoomDialog::Display(PlayerProfile profile) {
    return ShowForAnswer<bool>("UI/Dialogs/Achievements/AchievementsTrophyRoomDialog", std::move(profile));
}

void AchievementsTrophyRoomDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&AchievementsTrophyRoomDialog::view, &AchievementsTrophyRoomDialog::titleText>();
}

void AchievementsTrophyRoomDialog::Show() {
    const auto& profile = GetSubject<PlayerProfile>();
    view->Setup(profile, IsMine(profile) ? "stats_me" : "stats_other");
    if (!IsMine(profile)) titleText->SetText(Loc::alize("trophies_of", {{"name", GetDisplayName(profile)}}));
    answer = true;
}

void RegisterTrophyRoom(Features& features) {
    features.Widget<TrophyCell>();
    features.Widget<TrophyRoom>();
    features.Layout<AchievementsTrophyRoomDialog>("UI/Dialogs/Achievements/AchievementsTrophyRoomDialog");
    HomeEntries::Get().AddScreen<AchievementsTrophyRoomView>(screenId, "UI/Achievements/TrophyRoomView");
    PlayerCard::ShowTrophies = [](const PlayerProfile& profile) {
        WrapErrors(AchievementsTrophyRoomDialog::Display(profile));
    };
    PlayerCard::HasTrophies = [] { return !Achievements().empty(); };
}

} // namespace client
