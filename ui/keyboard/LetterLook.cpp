#include "ui/keyboard/LetterLook.h"

#include "app/util/Culture.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void LetterLook::Describe(platform::Description& d) {
    d.Bind<&LetterLook::LetterText, &LetterLook::normalState, &LetterLook::correctState, &LetterLook::inWordState,
           &LetterLook::notUsedState>();
}

void LetterLook::SetLetter(const std::string& value) {
    letter = value;
    SafeSetText(LetterText, ToUpper(letter));
}

void LetterLook::SetLetterState(game::WordlyLetterState state) {
    using enum game::WordlyLetterState;
    letterState = state;
    if (!defaultColour) defaultColour = LetterText->GetColour();
    // White, since the background of a correct letter is dark.
    LetterText->SetColour(state == Correct ? platform::white : *defaultColour);
    SafeSetActive(normalState, state == Default);
    SafeSetActive(correctState, state == Correct);
    SafeSetActive(inWordState, state == InWord);
    SafeSetActive(notUsedState, state == NotUsed);
}

} // namespace client
