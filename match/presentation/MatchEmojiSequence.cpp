#include "match/presentation/MatchEmojiSequence.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticsManager.h"
#include "match/board/TurnPace.h"
#include "match/lifecycle/OpponentName.h"
#include "platform/motion/Move.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

using platform::Ease;
using platform::Seconds;
using platform::Task;

namespace {

/// Returns the message's time, reduced to the range of an int, since flags are ints.
int TimestampForFlag(const ChatMessage& message) { return int(message.SentOn % std::numeric_limits<int>::max()); }

const ChatMessage* FindLastEmojiMessage(const Match& match) {
    const auto& social = ServiceLocator::Social;
    const auto room =
        social && social->Chat && match.ChatRoom ? social->Chat->FindRoom(match.ChatRoom->RoomId) : nullptr;
    return room ? room->GetLastEmojiMessage(match.OpponentId()) : nullptr;
}

} // namespace

void MatchEmojiSequence::Describe(platform::Description& d) {
    d.Bind<&MatchEmojiSequence::emojiUnderlay, &MatchEmojiSequence::emojiContent, &MatchEmojiSequence::emojiSender,
           &MatchEmojiSequence::turnEmoji, &MatchEmojiSequence::emojiBubble, &MatchEmojiSequence::emojiArrived>();
}

void MatchEmojiSequence::UpdateFromMatch() {
    if (Model().Phase() != MatchPhase::Idle) return;
    emojiUnderlay->node->SetActive(false); // still visible if the player left the board during the animation
    emojiBubble->node->SetActive(false);
}

const PlayerProfile* MatchEmojiSequence::FindSender() const {
    const auto& cosmetics = ServiceLocator::CosmeticsManager;
    const Match& match = Model().Match();
    const bool areEmojisShown =
        cosmetics && !cosmetics->IsEmojiesMuted() && Feature::IsUnlocked(game::KnownETs::FeatureCosmeticEmojis);
    const auto matches = ServiceLocator::Social ? ServiceLocator::Social->Matches : nullptr;
    const bool isBlocked = matches && matches->IsBlocked(match.OpponentId());
    return areEmojisShown && !isBlocked ? FindOpponentProfile(match) : nullptr;
}

int MatchEmojiSequence::TakeNewEmoji(const PlayerProfile& opponent) const {
    const Match& match = Model().Match();
    if (match.IsBotMatch)
        return match.IsClassicMatch() || match.IsWackyMode() ? ServiceLocator::CosmeticsManager->GetCosmeticEmojiForBot(
                                                                   std::int32_t(match.TurnCount + opponent.PlayerId))
                                                             : 0;
    const ChatMessage* message = FindLastEmojiMessage(match);
    const std::string flag = "last_emoji_" + match.UniqueId;
    if (!message || game::GetFlag(*GameState::Player, flag, -1) == TimestampForFlag(*message)) return 0;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, TimestampForFlag(*message))));
    const auto* emoji = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(message->Text);
    return emoji && emoji->components().cosmetic().has_emoji_icon() ? emoji->entity_template_id() : 0;
}

Task<void> MatchEmojiSequence::PlayOpponentEmojiIfNeeded() {
    const PlayerProfile* opponent = FindSender();
    if (const int emoji = opponent ? TakeNewEmoji(*opponent) : 0) co_await Play(emoji, *opponent);
}

void MatchEmojiSequence::ShowReceivedEmoji() {
    const MatchPhase phase = Model().Phase();
    if (phase == MatchPhase::Idle || phase == MatchPhase::ShowingUnseenTurn || phase == MatchPhase::Over) return;
    const PlayerProfile* opponent = FindSender();
    const int emoji = opponent ? TakeNewEmoji(*opponent) : 0;
    if (!emoji) return;
    auto& bubble = *emojiBubble;
    emojiArrived->SetEmoji(emoji);
    StopTweensWithin(*bubble.node); // ends the animation of the previous emoji
    bubble.node->SetActive(true);
    bubble.opacity = 1;
    bubble.node->SetScale(.3f);
    ScaleTo(*bubble.node, 1, {Seconds(.35), Ease::OutBack});
    FadeTo(bubble, 0, {.length = Seconds(.3), .delay = Seconds(3)}).OnComplete([&bubble] {
        bubble.node->SetActive(false);
    });
}

Task<void> MatchEmojiSequence::Play(int emojiEtid, PlayerProfile opponent) {
    emojiUnderlay->node->SetActive(true);
    emojiUnderlay->opacity = emojiContent->opacity = 0;
    turnEmoji->SetEmoji(emojiEtid);
    WrapErrors(emojiSender->InitAsOther(std::move(opponent))); // not awaited: the picture may come later, or never
    const auto& pace = Part<TurnPace>();
    const bool isMatchOver = Model().Match().IsComplete(); // if true, the animation is faster
    const Seconds fade = pace.DurationOutsideTurns(isMatchOver ? .15 : .3);
    co_await FadeTo(*emojiUnderlay, 1, {fade});
    emojiContent->node->SetScale(.5f);
    FadeTo(*emojiContent, 1, {fade});
    co_await ScaleTo(*emojiContent->node, 1, {pace.DurationOutsideTurns(.4), Ease::OutBack});
    PunchScale(*turnEmoji->node, {.25f, .25f, 0}, pace.DurationOutsideTurns(.6), {3, 1});
    co_await platform::Wait(std::chrono::duration_cast<std::chrono::milliseconds>(
        isMatchOver ? pace.DurationOutsideTurns(.5) : Seconds(1.2)));
    co_await FadeTo(*emojiUnderlay, 0, {fade});
    emojiUnderlay->node->SetActive(false);
}

} // namespace client
