#include "match/waiting/BotMatchList.h"

#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "levels/LetterBag.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/NewMatch.h"
#include "match/waiting/EndTurnVideo.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/BoardSizes.h"
#include "ui/Loc.h"

namespace client {

void BotMatchListItem::Describe(platform::Description& d) {
    d.Bind<&BotMatchListItem::playerProfile, &BotMatchListItem::playerNameLabel, &BotMatchListItem::difficultyImage,
           &BotMatchListItem::OnPlayClicked>();
}

void BotMatchListItem::Setup(const PlayerProfile* profile, std::string size) {
    bot = profile ? profile->PlayerId : 0;
    difficulty = std::move(size);
    playerNameLabel->SetText(profile ? GetDisplayName(*profile) : Loc::alize("UnknownPlayer"));
    WrapErrors(playerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt));
    if (const auto icon = platform::Sprite::Parse("Art/Marks/" + difficulty)) difficultyImage->sprite = *icon;
}

void BotMatchListItem::OnPlayClicked() {
    if (bot) OnPlay(bot, difficulty);
}

void BotMatchList::Describe(platform::Description& d) {
    d.Bind<&BotMatchList::botMatchListItems, &BotMatchList::Video, &BotMatchList::OnLobbyClicked>();
}

void BotMatchList::Setup(const Match& match) {
    Video->ApplyEOTRVLimits();
    const int seed = game::GetFillTraySeed(match.UniqueId, match.TurnCount);
    const auto& bots = ServiceLocator::Social->Bots();
    if (lastSeed == seed) return;
    for (const auto& row : botMatchListItems) row->node->SetActive(false);
    if (bots.size() < game::BoardSizes.size()) return; // the list of bots may not be loaded yet
    lastSeed = seed;
    const int firstBotIndex = Random(seed).Next(int(bots.size() - game::BoardSizes.size()) + 1);
    WrapErrors(ShowBots({bots.begin() + firstBotIndex, bots.begin() + firstBotIndex + int(game::BoardSizes.size())}));
}

platform::Task<void> BotMatchList::ShowBots(std::vector<std::int64_t> bots) {
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles(bots);
    for (size_t i = 0; i < std::min(bots.size(), botMatchListItems.size()); ++i) {
        BotMatchListItem& row = *botMatchListItems[i];
        const auto profile = profiles.find(bots[i]);
        row.OnPlay = [this](std::int64_t bot, const std::string& size) { WrapErrors(BeginPlayBot(bot, size)); };
        row.Setup(profile == profiles.end() ? nullptr : &profile->second, game::BoardSizes[i]);
        row.node->SetActive(true);
    }
}

platform::DetachedTask<void> BotMatchList::BeginPlayBot(std::int64_t bot, std::string difficulty) {
    const ReentrancyGuard guard(isBeginning);
    if (!guard) co_return;
    const std::string id = co_await BeginNewMatch(
        {.Source = "match-waiting-bot", .Options = {.difficulty = std::move(difficulty)}, .Opponent = bot});
    if (!id.empty()) ServiceLocator::Matches->OnOpenMatchRequested(id);
}

} // namespace client
