#include "match/waiting/MatchEmojis.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/EntityTemplateProvider.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticEmojiEquipt.h"
#include "cosmetics/CosmeticsManager.h"
#include "match/board/MatchTimer.h"
#include "services/social/chat/GameChatManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerNames.h"

namespace client {

using platform::Task;

namespace {

bool MayHaveEmojis(const Match& match) {
    return (match.IsClassicMatch() || match.IsWackyMode()) && ServiceLocator::CosmeticsManager &&
           Feature::IsUnlocked(game::KnownETs::FeatureCosmeticEmojis);
}

std::shared_ptr<ChatRoom> FindRoom(const Match& match) {
    return match.ChatRoom && ServiceLocator::Chat ? ServiceLocator::Chat->Service().FindRoom(match.ChatRoom->RoomId)
                                                  : nullptr;
}

} // namespace

void MatchEmojis::Describe(platform::Description& d) { d.Bind<&MatchEmojis::EmojiBars>(); }

void MatchEmojis::OnCreated() {
    Model().changed.Add(*this, &MatchEmojis::UpdateFromMatch);
    for (const auto& bar : EmojiBars)
        bar->OnSelected = [this](int etid, const std::string& source) { Select(etid, source); };
    if (ServiceLocator::Chat)
        ServiceLocator::Chat->Service().OnChatRoomLoaded.Add(*this, [this](const auto&) { UpdateFromMatch(); });
}

void MatchEmojis::UpdateFromMatch() {
    const Match& match = Model().Match();
    const bool isVisible = Model().Phase() != MatchPhase::Idle && MayHaveEmojis(match) && FindRoom(match);
    const char* source = Model().Phase() == MatchPhase::OpponentTurn ? "end_turn" : "gameplay";
    for (const auto& bar : EmojiBars) bar->SetVisible(isVisible, source);
}

void MatchEmojis::Select(int etid, const std::string& source) {
    if (etid)
        SendChatEmoji(etid, source);
    else
        WrapErrors(GetMore(source));
}

void MatchEmojis::SendChatEmoji(int etid, const std::string& source) {
    const auto room = FindRoom(Model().Match());
    if (!room) return;
    const std::string name = GameState::Player->Templates().GetEntityTemplateName(etid);
    ServiceLocator::Chat->PostEmoji(name, room->RoomId);
    Model().Turn().SentEmoji = true;
    for (const auto& bar : EmojiBars) bar->SetSent(etid);
    WrapErrors(Enqueue(game::CreateSetFlagCommand(game::Flag_SentEmoji, 1)));
    Stats::Count(StatsAction::emoji_sent, {{StatsProp::trigger, source}, {StatsProp::emoji_id, name}});
}

Task<void> MatchEmojis::GetMore(std::string source) {
    const auto hold = Part<MatchTimer>().PauseClock();
    Stats::Count(StatsAction::emoji_get_more, {{StatsProp::trigger, source}});
    co_await CosmeticEmojiEquiptDialog::Display();
    for (const auto& bar : EmojiBars) bar->UpdateList();
}

} // namespace client
