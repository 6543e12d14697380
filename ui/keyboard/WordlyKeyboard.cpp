#include "ui/keyboard/WordlyKeyboard.h"

#include "app/util/Culture.h"
#include "platform/core/Log.h"
#include "platform/input/Input.h"
#include "ui/Features.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::PointerEvent;

namespace {
const platform::Log keyboardLog("client.WordlyKeyboard");

/// Letters may take several bytes.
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
    features.Widget<WordlyKeyboard>();
}

void WordlyKeyboard::Describe(platform::Description& d) {
    d.Bind<&WordlyKeyboard::keyboardLetters, &WordlyKeyboard::LetterKeys, &WordlyKeyboard::hover,
           &WordlyKeyboard::hoverText>();
    d.Optional<&WordlyKeyboard::locale, &WordlyKeyboard::EnterKey, &WordlyKeyboard::DeleteKey, &WordlyKeyboard::HelpKey,
               &WordlyKeyboard::enterActive, &WordlyKeyboard::OnEnterKeyPressed, &WordlyKeyboard::OnDeleteKeyPressed,
               &WordlyKeyboard::OnZoomKeyPressed>();
}

void WordlyKeyboard::Init(Calls newCalls) {
    calls = std::move(newCalls);
    letters = LettersIn(keyboardLetters);
    if (letters.size() > LetterKeys.size())
        keyboardLog.Error("Could not create keyboard, ran out of KeyboardButton keys");
    for (size_t i = 0; i < std::min(letters.size(), LetterKeys.size()); ++i) LetterKeys[i]->SetLetter(letters[i]);
    SafeSetActive(EnterKey, calls.onEnter != nullptr);
    SafeSetActive(DeleteKey, calls.onDelete != nullptr);
    SafeSetActive(HelpKey, calls.onZoom != nullptr);
    SafeSetActive(hover, false);
    pointer.reset();
    isDisabled = false;
    ResetLetterStates();
    SetEnterEnabled(false);
}

void WordlyKeyboard::UpdateLetterStates(const std::map<std::string, game::WordlyLetterState>& updated) {
    for (const auto& key : LetterKeys)
        if (const auto state = updated.find(key->Letter()); state != updated.end()) key->SetLetterState(state->second);
}

void WordlyKeyboard::ResetLetterStates() {
    for (const auto& key : LetterKeys) key->SetLetterState(game::WordlyLetterState::Default);
}

void WordlyKeyboard::SetEnterEnabled(bool enabled) { SafeSetActive(enterActive, enabled); }

void WordlyKeyboard::Type(const std::string& letter) const {
    if (calls.onLetter && !isDisabled && !letter.empty()) calls.onLetter(letter);
}

LetterLook* WordlyKeyboard::KeyUnder(const PointerEvent& event) const {
    for (const auto& key : LetterKeys)
        if (event.under && event.under->IsWithin(*key->node)) return key.Get();
    return nullptr;
}

void WordlyKeyboard::Hover(LetterLook* key) {
    if (!key || isDisabled) return;
    curDownKey = *key;
    SafeSetText(hoverText, ToUpper(key->Letter()));
    SafeSetActive(hover, true);
    hover->SetWorldPosition(key->node->WorldPosition());
}

void WordlyKeyboard::OnPointerDown(PointerEvent& event) {
    if (pointer) return;
    pointer = event.pointer;
    event.hasDragThreshold = false;
    Hover(KeyUnder(event));
}

void WordlyKeyboard::OnDrag(PointerEvent& event) {
    if (pointer == event.pointer) Hover(KeyUnder(event));
}

void WordlyKeyboard::OnPointerUp(PointerEvent& event) {
    if (pointer != event.pointer) return;
    pointer.reset();
    SafeSetActive(hover, false);
    if (const auto key = std::exchange(curDownKey, {})) Type(key->Letter());
}

void WordlyKeyboard::OnKey(platform::Key key) {
    if (key == platform::Key::Backspace || key == platform::Key::Delete) OnDeleteKeyPressed();
    if (key == platform::Key::Enter) OnEnterKeyPressed();
}

void WordlyKeyboard::OnTyped(const std::string& text) {
    for (const auto& letter : LettersIn(text))
        for (const auto& known : letters)
            if (ToUpper(known) == ToUpper(letter)) Type(known);
}

void WordlyKeyboard::OnFrame() {
    // Typed keys come here unless somebody wants them for a text.
    if (!platform::Input::Get().Selected()) platform::Input::Get().Select(node.Get());
}

void WordlyKeyboard::OnDisabled() {
    if (platform::Input::Get().Selected() == node.Get()) platform::Input::Get().Select(nullptr);
}

} // namespace client
