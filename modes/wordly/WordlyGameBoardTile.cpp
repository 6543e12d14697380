#include "modes/wordly/WordlyGameBoardTile.h"

#include "app/SoundManager.h"
#include "platform/motion/Move.h"

namespace client {

using game::WordlyLetterState;
using platform::Seconds;
using platform::Task;

namespace {

constexpr Seconds halfFlip{.12};

const char* SoundOf(WordlyLetterState state) {
    switch (state) {
    case WordlyLetterState::Correct: return "LetterScoreCorrect";
    case WordlyLetterState::InWord: return "WordOfTheDayLetterCorrect";
    default: return "LetterSnap";
    }
}

} // namespace

void WordlyGameBoardTile::Describe(platform::Description& d) {
    d.Bind<&WordlyGameBoardTile::look, &WordlyGameBoardTile::group, &WordlyGameBoardTile::invalidState>();
}

void WordlyGameBoardTile::Fade(bool fadeIn, Seconds duration, Seconds delay) {
    group->opacity = fadeIn ? 0 : 1;
    platform::FadeTo(*group, fadeIn ? 1 : 0, {.length = duration, .delay = delay});
}

void WordlyGameBoardTile::PlayLetterSetAnim() {
    platform::StopTweens(*look->node);
    look->node->SetScale(1);
    platform::PunchScale(*look->node, {.12f, .12f, 0}, Seconds(.2), {1, .3f});
}

Task<void> WordlyGameBoardTile::PlayLetterRevealAnim(std::chrono::milliseconds delay, WordlyLetterState state) {
    co_await platform::Wait(delay);
    platform::StopTweens(*look->node);
    co_await platform::ScaleTo(*look->node, {0, 1, 1}, {halfFlip});
    SetLetterState(state);
    PlayClip(SoundOf(state));
    co_await platform::ScaleTo(*look->node, 1, {halfFlip});
}

Task<void> WordlyGameBoardTile::PlayWordCorrectAnim(std::chrono::milliseconds delay) {
    co_await platform::Wait(delay);
    node->SetAsLastSibling();
    co_await platform::PunchPosition(*look->node, {0, 50}, Seconds(.5), {2, .4f});
}

void WordlyGameBoardTile::PlayInvalidAnim() {
    platform::StopTweens(*look->node);
    platform::StopTweens(*invalidState);
    look->node->SetScale(1);
    look->node->SetAnchoredPosition({});
    platform::PunchPosition(*look->node, {24, 0}, Seconds(.4), {6, 1});
    invalidState->opacity = 1;
    platform::FadeTo(*invalidState, 0, {.length = Seconds(.3), .delay = Seconds(.4)});
}

} // namespace client
