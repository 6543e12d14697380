#include "ui/keyboard/WordlyKeyboard.h"

#include "app/HapticsManager.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "platform/core/Log.h"
#include "ui/Features.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::PointerEvent;

namespace {
const platform::Log keyboardLog("client.WordlyKeyboard");

/// Splits UTF-8 text into letters.
std::vector<std::string> LettersIn(std::string_view text) {
    std::vector<std::string> letters;
    for (const char byte : text)
        if ((byte & 0xC0) == 0x80 && !letters.empty())
            letters.back() += byte;
        else
            letters.emplace_back(1, byte);
    return letters;
}

} // namespace

void RegisterKeyboard(Features& features) {
    features.Widget<LetterLook>();
    features.Widget<WordlyKeyboardButton>();
    features.Widget<WordlyKeyboardHover>();
    features.Widget<WordlyKeyboard>();
}

// --- A key

void WordlyKeyboardButton::Describe(platform::Description& d) {
    LetterLook::Describe(d);
    d.Bind<&WordlyKeyboardButton::SubLettersIndicator, &WordlyKeyboardButton::inWordColor,
           &WordlyKeyboardButton::correctColor>();
}

void WordlyKeyboardButton::Init(const std::string& letter, std::vector<std::string> groupLetters) {
    SetLetter(letter);
    subLetters = std::move(groupLetters);
    SafeSetActive(SubLettersIndicator, !subLetters.empty());
}

void WordlyKeyboardButton::SetLetterStates(const WordlyLetterStatesByLetter& states) {
    using enum game::WordlyLetterState;
    const auto stateOf = [&](const std::string& letter) {
        const auto found = states.find(letter);
        return found == states.end() ? Default : found->second;
    };
    SetLetterState(stateOf(Letter()));
    if (subLetters.empty()) return;
    const auto isAny = [&](game::WordlyLetterState state) {
        return std::ranges::any_of(subLetters, [&](const auto& letter) { return stateOf(letter) == state; });
    };
    if (!normalColor) normalColor = SubLettersIndicator->GetColour();
    SubLettersIndicator->SetColour(isAny(Correct) ? correctColor : isAny(InWord) ? inWordColor : *normalColor);
}

// --- The keyboard

void WordlyKeyboard::Describe(platform::Description& d) {
    d.Bind<&WordlyKeyboard::keyboardLetters, &WordlyKeyboard::LetterKeys, &WordlyKeyboard::hover>();
    d.Optional<&WordlyKeyboard::locale, &WordlyKeyboard::EnterKey, &WordlyKeyboard::DeleteKey, &WordlyKeyboard::HelpKey,
               &WordlyKeyboard::enterActive, &WordlyKeyboard::zoomIn, &WordlyKeyboard::zoomOut,
               &WordlyKeyboard::OnEnterKeyPressed, &WordlyKeyboard::OnDeleteKeyPressed,
               &WordlyKeyboard::OnZoomKeyPressed>();
}

void WordlyKeyboard::Init(Callbacks newCallbacks) {
    callbacks = std::move(newCallbacks);
    ReadLetters();
    SafeSetActive(EnterKey, callbacks.onEnter != nullptr);
    SafeSetActive(DeleteKey, callbacks.onDelete != nullptr);
    SafeSetActive(HelpKey, callbacks.onZoom != nullptr);
    HoverEnd();
    pointer.reset();
    isDisabled = false;
    ResetLetterStates();
    SetEnterEnabled(false);
    SetZoomedIn(false);
}

void WordlyKeyboard::ReadLetters() {
    letters.clear();
    size_t nextKey = 0;
    const auto setUpKey = [&](const std::string& letter, std::vector<std::string> groupLetters) {
        if (nextKey == LetterKeys.size())
            return keyboardLog.Error("Could not create keyboard, ran out of KeyboardButton keys");
        if (groupLetters.empty()) letters.push_back(letter);
        letters.insert(letters.end(), groupLetters.begin(), groupLetters.end());
        LetterKeys[nextKey++]->Init(letter, std::move(groupLetters));
    };
    std::optional<std::vector<std::string>> group;
    for (const auto& letter : LettersIn(keyboardLetters)) {
        if (letter == "[") {
            if (group) keyboardLog.Error("Unexpected '[' character");
            group.emplace();
        } else if (letter == "]") {
            const auto groupEntries = std::exchange(group, {});
            if (!groupEntries)
                keyboardLog.Error("Unexpected ']' character");
            else if (groupEntries->empty())
                keyboardLog.Error("Empty [] ???");
            else
                setUpKey(groupEntries->front(), {groupEntries->begin() + 1, groupEntries->end()});
        } else if (group) {
            group->push_back(letter);
        } else {
            setUpKey(letter, {});
        }
    }
}

void WordlyKeyboard::UpdateLetterStates(const WordlyLetterStatesByLetter& updated) {
    for (const auto& [letter, state] : updated) letterStates[letter] = state;
    for (const auto& key : LetterKeys) key->SetLetterStates(letterStates);
}

void WordlyKeyboard::ResetLetterStates() {
    letterStates.clear();
    UpdateLetterStates({});
}

void WordlyKeyboard::SetZoomedIn(bool isZoomedIn) {
    SafeSetActive(zoomIn, !isZoomedIn);
    SafeSetActive(zoomOut, isZoomedIn);
}

void WordlyKeyboard::SetEnterEnabled(bool enabled) { SafeSetActive(enterActive, enabled); }

void WordlyKeyboard::Type(const std::string& letter) const {
    if (callbacks.onLetter && !isDisabled && !letter.empty()) callbacks.onLetter(letter);
}

static void PlayKeyFeedback() {
    PlayClip("ConnectPop1");
    PlayExpression(HapticsExpression::ImpactLight);
}

void WordlyKeyboard::OnDeleteKeyPressed() {
    if (!callbacks.onDelete || isDisabled) return;
    PlayKeyFeedback();
    callbacks.onDelete();
}

WordlyKeyboardButton* WordlyKeyboard::KeyUnder(const PointerEvent& event) const {
    for (const auto& key : LetterKeys)
        if (event.under && event.under->IsWithin(*key->node)) return key.Get();
    return nullptr;
}

void WordlyKeyboard::Hover(const PointerEvent& event) {
    if (isDisabled) return;
    if (curDownKey && !curDownKey->SubLetters().empty()) {
        hoverLetter = hover->HighlightMultiLetter(event.position);
        if (!hoverLetter.empty()) return;
        HoverEnd(); // the finger is too far from the group's letters: the player wants another key
    }
    WordlyKeyboardButton* key = KeyUnder(event);
    if (!key || key == curDownKey.Get()) return;
    curDownKey = *key;
    hoverLetter = key->Letter();
    const bool isGroup = !key->SubLetters().empty();
    hover->ShowAbove(*key->node, isGroup ? key->SubLetters() : std::vector{hoverLetter},
                     isGroup ? letterStates : WordlyLetterStatesByLetter());
    if (isGroup) hoverLetter = hover->HighlightMultiLetter(event.position);
}

void WordlyKeyboard::HoverEnd() {
    hover->Hide();
    curDownKey = nullptr;
    hoverLetter.clear();
}

void WordlyKeyboard::OnPointerDown(PointerEvent& event) {
    if (pointer) return;
    pointer = event.pointer;
    event.hasDragThreshold = false;
    Hover(event);
}

void WordlyKeyboard::OnDrag(PointerEvent& event) {
    if (pointer == event.pointer) Hover(event);
}

void WordlyKeyboard::OnPointerUp(PointerEvent& event) {
    if (pointer != event.pointer) return;
    pointer.reset();
    const std::string letter = hoverLetter;
    HoverEnd();
    if (!letter.empty() && !isDisabled) PlayKeyFeedback();
    Type(letter);
}

/// Resets the touch state, since a hidden keyboard is not notified when the finger is lifted.
void WordlyKeyboard::OnDisabled() {
    PhysicalKeyboardInput::OnDisabled();
    pointer.reset();
    if (hover) HoverEnd();
}

void WordlyKeyboard::OnKey(platform::Key key) {
    if (IsCovered()) return;
    if (key == platform::Key::Backspace || key == platform::Key::Delete) OnDeleteKeyPressed();
    if (key == platform::Key::Enter) OnEnterKeyPressed();
}

void WordlyKeyboard::OnTyped(const std::string& text) {
    if (IsCovered()) return;
    for (const auto& letter : LettersIn(text))
        for (const auto& known : letters)
            if (ToUpper(known) == ToUpper(letter)) Type(known);
}

} // namespace client
