#include "modes/wordly/WordlyPlayButtons.h"

#include "app/util/Culture.h"
#include "modes/wordly/WordlyCommands.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/FeatureHooks.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

namespace {
game::PlayerCommand CreateBoardBegunCommand(const NextWordlyBoard& board) {
    return game::CreateWordlyBoardEnterCommand(board.word.gameBoardEtid, board.word.dateOffset);
}
} // namespace

Task<bool> BuyBoard(NextWordlyBoard board) {
    co_return bool(co_await Pay(OfferForCoins([cost = board.coinCost] { return ResourcePrice{cost}; },
                                              "wordly_extra_word", {CreateBoardBegunCommand(board)})));
}

Task<bool> WatchVideoForBoard(NextWordlyBoard board) {
    game::RewardedVideoOffer video{"wordly_play_again", "wordly_play_again", "", -1};
    video.Reward = {CreateBoardBegunCommand(board)};
    co_return bool(co_await game::FeatureHooks::WatchRewardedVideo(std::move(video)));
}

void WordlyPlayButtons::Describe(platform::Description& d) {
    d.Bind<&WordlyPlayButtons::PlayButton, &WordlyPlayButtons::PlayButtonRv, &WordlyPlayButtons::PlayButtonCoins,
           &WordlyPlayButtons::PlayButtonCoinsText, &WordlyPlayButtons::OnPlayClicked,
           &WordlyPlayButtons::OnPlayCoinsClicked, &WordlyPlayButtons::OnPlayRVClicked>();
}

void WordlyPlayButtons::Show(NextWordlyBoard board, std::function<void()> begin) {
    next = std::move(board);
    onBegin = std::move(begin);
    SafeSetActive(PlayButton, next.isFree);
    SafeSetActive(PlayButtonRv, !next.isFree && game::FeatureHooks::IsRewardedVideoAvailable());
    SafeSetActive(PlayButtonCoins, !next.isFree && next.coinCost > 0);
    SafeSetText(PlayButtonCoinsText, FormatNumber(next.coinCost));
}

Task<void> WordlyPlayButtons::Begin(Task<bool> (*pay)(NextWordlyBoard)) {
    const ReentrancyGuard guard(isClicking);
    if (guard && co_await pay(next)) onBegin();
}

} // namespace client
