#include "match/waiting/MatchEmojis.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/EntityTemplateProvider.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticEmojiEquipt.h"
#include "cosmetics/CosmeticsManager.h"
#include "match/board/MatchTimer.h"
#include "match/lifecycle/OpponentName.h"
#include "match/waiting/MatchEmojiWidget.h"
#include "platform/motion/Move.h"
#include "services/social/chat/GameChatManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"

namespace client {

using namespace std::chrono_literals;
using platform::Ease;
using platform::Task;

namespace {

bool MayHaveEmojis(const Match& match) {
    return (match.IsClassicMatch() || match.IsWackyMode()) && ServiceLocator::Cosmetics &&
           Feature::IsUnlocked(game::KnownETs::FeatureCosmeticEmojis);
}

std::shared_ptr<ChatRoom> FindRoom(const Match& match) {
    return match.ChatRoom && ServiceLocator::Chat ? ServiceLocator::Chat->Service().FindRoom(match.ChatRoom->RoomId)
                                                  : nullptr;
}

int FindEmoji(const std::string& name) {
    const auto* found = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
    return found && found->components().cosmetic().type() == game::CosmeticType_Emoji ? found->entity_template_id() : 0;
}

} // namespace

void MatchEmojis::Describe(platform::Description& d) {
    d.Bind<&MatchEmojis::EmojiBars, &MatchEmojis::EmojiSequence, &MatchEmojis::emojiUnderlay,
           &MatchEmojis::emojiContent, &MatchEmojis::emojiSender, &MatchEmojis::receivedEmoji>();
}

void MatchEmojis::OnCreated() {
    Played().changed.Add(*this, &MatchEmojis::Follow);
    for (const auto& bar : EmojiBars)
        bar->OnSelected = [this](int etid, const std::string& source) { Select(etid, source); };
    if (ServiceLocator::Chat)
        ServiceLocator::Chat->Service().OnChatRoomLoaded.Add(*this, [this](const auto&) { Follow(); });
}

void MatchEmojis::Follow() {
    const Match& match = Played().Match();
    const bool isVisible = Played().Phase() != MatchPhase::Opened && MayHaveEmojis(match) && FindRoom(match);
    for (const auto& bar : EmojiBars) bar->SetVisible(isVisible);
}

void MatchEmojis::Select(int etid, const std::string& source) {
    if (etid)
        Send(etid, source);
    else
        WrapErrors(GetMore(source));
}

void MatchEmojis::Send(int etid, const std::string& source) {
    const auto room = FindRoom(Played().Match());
    if (!room) return;
    const std::string name = GameState::Player->Templates().GetEntityTemplateName(etid);
    ServiceLocator::Chat->PostEmoji(name, room->RoomId);
    Played().Turn().SentEmoji = true;
    for (const auto& bar : EmojiBars) bar->SetSent(etid);
    WrapErrors(Enqueue(game::CreateSetFlagCommand("sent_emoji", 1)));
    Stats::Count(StatsAction::emoji_sent, {{StatsProp::trigger, source}, {StatsProp::emoji_id, name}});
}

Task<void> MatchEmojis::GetMore(std::string source) {
    const auto time = Part<MatchTimer>().Hold();
    Stats::Count(StatsAction::emoji_get_more, {{StatsProp::trigger, source}});
    co_await CosmeticEmojiEquiptDialog::Display();
    for (const auto& bar : EmojiBars) bar->UpdateList();
}

int MatchEmojis::TakeNewEmoji() {
    const Match& match = Played().Match();
    if (match.IsBotMatch)
        return ServiceLocator::Cosmetics->GetCosmeticEmojiForBot(
            std::int32_t(std::uint32_t(std::hash<std::string>()(match.UniqueId)) + std::uint32_t(match.TurnCount)));
    const auto room = FindRoom(match);
    const ChatMessage* message = room ? room->GetLastEmojiMessage(match.OpponentId()) : nullptr;
    const std::string shown = "last_emoji_" + match.UniqueId;
    if (!message || game::GetFlag(GameState::Player->record, shown, 0) == int(message->SentOn)) return 0;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(shown, int(message->SentOn))));
    return FindEmoji(message->Text);
}

Task<void> MatchEmojis::ShowOpponentsEmoji() {
    if (!MayHaveEmojis(Played().Match()) || ServiceLocator::Cosmetics->IsEmojiesMuted()) co_return;
    if (const int etid = TakeNewEmoji()) co_await Play(etid);
}

Task<void> MatchEmojis::Play(int etid) {
    struct Shown {
        platform::Ref<platform::Node> sequence;
        explicit Shown(platform::Node& node) : sequence(node) { sequence->SetActive(true); }
        ~Shown() {
            if (sequence) sequence->SetActive(false);
        }
    };
    emojiUnderlay->opacity = emojiContent->opacity = 0;
    const Shown shown(*EmojiSequence);
    receivedEmoji->SetEmoji(etid);
    const PlayerProfile* profile = FindOpponentProfile(Played().Match());
    WrapErrors(emojiSender->InitAsOther(profile ? std::optional(*profile) : std::nullopt));
    co_await FadeTo(*emojiUnderlay, 1, {300ms});
    emojiContent->node->SetScale(.4f);
    FadeTo(*emojiContent, 1, {200ms});
    co_await ScaleTo(*emojiContent->node, 1, {400ms, Ease::OutBack});
    co_await platform::Wait(900ms);
    FadeTo(*emojiContent, 0, {300ms});
    co_await FadeTo(*emojiUnderlay, 0, {300ms});
}

} // namespace client
