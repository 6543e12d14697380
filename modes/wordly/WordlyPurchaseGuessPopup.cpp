#include "modes/wordly/WordlyPurchaseGuessPopup.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "modes/wordly/WordlyCommands.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/AdOffers.h"
#include "state/Tuning.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using game::FeatureHooks;
using platform::Task;

namespace {
int CoinsForVideo() { return game::Tuning(*GameState::Player).wordly_ad_button_coin_reward(); }
} // namespace

Task<bool> WordlyPurchaseGuessPopup::Display(WordlyActiveBoardWord word) {
    return ShowForAnswer<bool>("UI/Wordly/WordlyPurchaseGuessPopup", std::move(word));
}

void WordlyPurchaseGuessPopup::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WordlyPurchaseGuessPopup::rvSwitch, &WordlyPurchaseGuessPopup::rvContainer,
           &WordlyPurchaseGuessPopup::costText, &WordlyPurchaseGuessPopup::rvCoinRewardText,
           &WordlyPurchaseGuessPopup::OnPurchaseGuessCoins, &WordlyPurchaseGuessPopup::OnPurchaseGuessRv,
           &WordlyPurchaseGuessPopup::OnAdButton>();
}

void WordlyPurchaseGuessPopup::Show() {
    const auto& word = GetSubject<WordlyActiveBoardWord>();
    const auto* state = WordlyManager::FindWordState(word);
    const bool hasVideo = FeatureHooks::IsRewardedVideoAvailable();
    const bool isForVideo = hasVideo && state && state->extra_guesses() == 0;
    SafeSetState(rvSwitch, isForVideo ? "rv" : "coins");
    SafeSetActive(rvContainer,
                  hasVideo && !isForVideo && CoinsForVideo() > 0 && game::CanWatchCoinVideo(*GameState::Player));
    SafeSetText(costText, FormatNumber(game::WordlyExtraGuessCost(*GameState::Player, word.gameBoardEtid,
                                                                  word.dateOffset, GameTime::Now())));
    SafeSetText(rvCoinRewardText, FormatNumber(CoinsForVideo()));
}

Task<void> WordlyPurchaseGuessPopup::BuyGuess() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const int board = GetSubject<WordlyActiveBoardWord>().gameBoardEtid;
    const int dateOffset = GetSubject<WordlyActiveBoardWord>().dateOffset;
    PaidOffer offer;
    offer.Price = [board, dateOffset] {
        return std::optional(
            ResourcePrice{game::WordlyExtraGuessCost(*GameState::Player, board, dateOffset, GameTime::Now())});
    };
    offer.Buy = [board, dateOffset](ResourcePrice) {
        return std::vector{game::CreateWordlyPurchaseExtraGuessCommand(board, dateOffset, false)};
    };
    if (co_await Pay(std::move(offer))) CloseWith(true);
}

Task<void> WordlyPurchaseGuessPopup::WatchVideoForGuess() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const auto& word = GetSubject<WordlyActiveBoardWord>();
    constexpr const char* placement = "wordly_purchase_full_guess_rv";
    game::RewardedVideoOffer video{placement, placement, "", -1};
    video.Reward = {game::CreateWordlyPurchaseExtraGuessCommand(word.gameBoardEtid, word.dateOffset, true)};
    if (co_await FeatureHooks::WatchRewardedVideo(std::move(video)))
        CloseWith(true);
    else
        Show(); // refreshes the offer, which now costs coins if no further video is available
}

Task<void> WordlyPurchaseGuessPopup::WatchVideoForCoins() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    constexpr const char* placement = "wordly_purchase_guess_rv";
    game::RewardedVideoOffer video{"Coins", placement, "e_resource_coin", CoinsForVideo()};
    video.Reward = game::CreateCoinVideoReward(*GameState::Player, CoinsForVideo(), placement);
    if (co_await FeatureHooks::WatchRewardedVideo(std::move(video)))
        co_await FlyUpText::Play(game::KnownETs::Coins, CoinsForVideo());
    Show();
}

} // namespace client
