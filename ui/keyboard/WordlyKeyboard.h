#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/widgets/Button.h"
#include "ui/keyboard/LetterLook.h"

namespace client {

struct Features;
void RegisterKeyboard(Features& features);

/// The letters of one language below a puzzle. A finger may slide over the keys; where it is lifted, that letter
/// counts. Real keys work too. A screen that has no use for the enter, delete or zoom key leaves its call out, which
/// hides it.
class WordlyKeyboard : public platform::Component,
                       public platform::PointerDownHandler,
                       public platform::PointerUpHandler,
                       public platform::DragHandler,
                       public platform::TypingHandler {
public:
    static void Describe(platform::Description& d);

    struct Calls {
        std::function<void(const std::string& letter)> onLetter; // in lower case
        std::function<void()> onDelete, onEnter, onZoom;
    };
    /// May be called again for each board: it also forgets what the keys have shown.
    void Init(Calls calls);

    /// The language of boards that it is for, such as "en-US".
    const std::string& Locale() const { return locale; }
    const std::vector<std::string>& AllLetters() const { return letters; }
    void UpdateLetterStates(const std::map<std::string, game::WordlyLetterState>& updated);
    void ResetLetterStates();
    /// The enter key lights up. It can be pressed either way.
    void SetEnterEnabled(bool enabled);
    void SetInputDisabled(bool disabled) { isDisabled = disabled; }

    void OnEnterKeyPressed() { Call(calls.onEnter); }
    void OnDeleteKeyPressed() { Call(calls.onDelete); }
    void OnZoomKeyPressed() { Call(calls.onZoom); }

    void OnPointerDown(platform::PointerEvent& event) override;
    void OnPointerUp(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    void OnSelected(bool) override {}
    void OnKey(platform::Key key) override;
    void OnTyped(const std::string& text) override;

private:
    void OnFrame() override;
    void OnDisabled() override;
    void Call(const std::function<void()>& call) const {
        if (call && !isDisabled) call();
    }
    void Type(const std::string& letter) const;
    LetterLook* KeyUnder(const platform::PointerEvent& event) const;
    void Hover(LetterLook* key);

    std::string locale = "en-US";
    std::string keyboardLetters; // one for each key, in their order
    std::vector<platform::Ref<LetterLook>> LetterKeys;
    platform::Ref<platform::Node> hover; // shows the letter above the finger
    platform::Ref<platform::Text> hoverText;
    platform::Ref<platform::Node> EnterKey, DeleteKey, HelpKey, enterActive;

    Calls calls;
    std::vector<std::string> letters;
    std::optional<int> pointer; // the finger that is down
    platform::Ref<LetterLook> curDownKey;
    bool isDisabled = false;
};

} // namespace client
