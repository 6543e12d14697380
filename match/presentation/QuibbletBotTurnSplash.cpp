#include "match/presentation/QuibbletBotTurnSplash.h"

#include "app/SoundManager.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

void QuibbletBotTurnSplash::Describe(platform::Description& d) {
    d.Bind<&QuibbletBotTurnSplash::BotTurnOverlay, &QuibbletBotTurnSplash::botIconImage,
           &QuibbletBotTurnSplash::BotTurnHeaderText, &QuibbletBotTurnSplash::BotTurnBodyText>();
}

void QuibbletBotTurnSplash::Reset() {
    StopTweensWithin(*BotTurnOverlay->node);
    BotTurnOverlay->node->SetActive(false);
}

platform::Task<void> QuibbletBotTurnSplash::Play() {
    auto& pace = Part<TurnPace>();
    pace.ResetSpeed(1, false); // the three lines have to be read, so fast-forward does not apply
    const auto setText = [](AnimatedTextLabel& label, const char* key) {
        label.SetText(Loc::alize(game::General, key));
        label.node->SetActive(true);
        label.PlayImmediate();
    };
    Part<QuibbletsScoreDisplay>().ShowPicture(*botIconImage, false);
    BotTurnHeaderText->node->SetActive(false);
    BotTurnBodyText->node->SetActive(false);
    BotTurnOverlay->node->SetActive(true);
    BotTurnOverlay->opacity = 0;
    PlayClip("BotMoveStinger");
    co_await FadeTo(*BotTurnOverlay, 1, {pace.Duration(.25)});
    setText(*BotTurnHeaderText, "bot_turn_mine");
    co_await pace.Pause(350);
    setText(*BotTurnBodyText, "bot_turn_thinking");
    co_await pace.Pause(1250);
    setText(*BotTurnBodyText, "bot_turn_done");
    co_await pace.Pause(500);
    co_await FadeTo(*BotTurnOverlay, 0, {pace.Duration(.25)});
    BotTurnOverlay->node->SetActive(false);
}

} // namespace client
