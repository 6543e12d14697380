#include "modes/wordly/WordlyCelebrationOverlay.h"

#include "app/GameState.h"
#include "platform/motion/Move.h"
#include "platform/scene/Description.h"
#include "state/LivePlayer.h"
#include "state/RandomManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

namespace {
/// For so many guesses; the last also for more.
const std::vector<std::string> guessTexts[] = {
    {"wordly_won_1"},
    {"wordly_won_2", "wordly_won_2_again"},
    {"wordly_won_3", "wordly_won_3_again"},
    {"wordly_won_4", "wordly_won_4_again"},
    {"wordly_won_5", "wordly_won_5_again"},
    {"wordly_won_6", "wordly_won_6_again"},
    {"wordly_won_7"},
};
} // namespace

void WordlyCelebrationOverlay::Describe(platform::Description& d) {
    d.Bind<&WordlyCelebrationOverlay::container, &WordlyCelebrationOverlay::celebrationText,
           &WordlyCelebrationOverlay::subText, &WordlyCelebrationOverlay::OnTapped>();
}

void WordlyCelebrationOverlay::Clear() {
    platform::StopTweens(*container);
    container->opacity = 0;
    SafeSetActive(container, false);
    SafeSetActive(celebrationText, false);
    SafeSetActive(subText, false);
}

Task<void> WordlyCelebrationOverlay::Pause(std::chrono::milliseconds time) {
    for (; time > 0ms && !isHurried; time -= 50ms) co_await platform::Wait(50ms);
}

Task<void> WordlyCelebrationOverlay::Show(int guesses) {
    Clear();
    isHurried = false;
    const auto& keys = guessTexts[std::clamp(guesses, 1, int(std::size(guessTexts))) - 1];
    const int drawn = GameState::Player->Get<game::RandomManager>().RollExclusive(0, int(keys.size()));
    SafeSetText(celebrationText, game::General, keys[drawn]);
    SafeSetActive(container, true);
    platform::FadeTo(*container, 1, {Seconds(.5)});
    co_await Pause(500ms);
    SafeSetActive(celebrationText, true);
    celebrationText->PlayImmediate();
    co_await Pause(500ms);
    SafeSetActive(subText, true);
    subText->PlayImmediate();
    co_await Pause(2s);
    co_await platform::FadeTo(*container, 0, {Seconds(.15)});
    Clear();
}

} // namespace client
