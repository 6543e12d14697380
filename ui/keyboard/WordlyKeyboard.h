#pragma once

#include "platform/draw/Image.h"
#include "platform/input/PointerEvents.h"
#include "platform/widgets/Button.h"
#include "ui/keyboard/RealKeys.h"
#include "ui/keyboard/WordlyKeyboardHover.h"

namespace client {

struct Features;
void RegisterKeyboard(Features& features);

/// A key for one letter, or for several that are written alike: then it also tells what is known of the others.
class WordlyKeyboardButton : public LetterLook {
public:
    static void Describe(platform::Description& d);

    /// More than one only for a key that stands for a group.
    void Init(const std::string& letter, std::vector<std::string> subLetters);
    const std::vector<std::string>& SubLetters() const { return subLetters; }
    void SetLetterStates(const WordlyLetterStatesByLetter& states);

private:
    platform::Ref<platform::Image> SubLettersIndicator;
    platform::Colour inWordColor, correctColor;
    std::optional<platform::Colour> normalColor;
    std::vector<std::string> subLetters;
};

/// The letters of one language below a puzzle. A finger may slide over the keys; where it is lifted, that letter
/// counts. A key may stand for a group; its letters show above it, and the finger slides on to one of them. Real keys
/// work too. A screen that has no use for the enter, delete or zoom key leaves its call out, which
/// hides it.
class WordlyKeyboard : public RealKeys,
                       public platform::PointerDownHandler,
                       public platform::PointerUpHandler,
                       public platform::DragHandler {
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
    void UpdateLetterStates(const WordlyLetterStatesByLetter& updated);
    void ResetLetterStates();
    /// The zoom key shows whether it makes the puzzle larger or smaller.
    void SetZoomedIn(bool isZoomedIn);
    /// The enter key lights up. It can be pressed either way.
    void SetEnterEnabled(bool enabled);
    void SetInputDisabled(bool disabled) { isDisabled = disabled; }

    void OnEnterKeyPressed() { Call(calls.onEnter); }
    void OnDeleteKeyPressed();
    void OnZoomKeyPressed() { Call(calls.onZoom); }

    bool InvitesTouches() const override { return !isDisabled; }
    void OnPointerDown(platform::PointerEvent& event) override;
    void OnPointerUp(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    void OnKey(platform::Key key) override;
    void OnTyped(const std::string& text) override;

private:
    void OnDisabled() override;
    void Call(const std::function<void()>& call) const {
        if (call && !isDisabled) call();
    }
    void Type(const std::string& letter) const;
    /// Gives the keys their letters.
    void ReadLetters();
    WordlyKeyboardButton* KeyUnder(const platform::PointerEvent& event) const;
    void Hover(const platform::PointerEvent& event);
    void HoverEnd();

    std::string locale = "en-US";
    std::string keyboardLetters; // a letter for each key, or "[eéè]": the key's own, then those that it offers
    std::vector<platform::Ref<WordlyKeyboardButton>> LetterKeys;
    platform::Ref<WordlyKeyboardHover> hover;
    platform::Ref<platform::Node> EnterKey, DeleteKey, HelpKey, enterActive, zoomIn, zoomOut;

    Calls calls;
    std::vector<std::string> letters;
    WordlyLetterStatesByLetter letterStates;
    std::optional<int> pointer; // the finger that is down
    platform::Ref<WordlyKeyboardButton> curDownKey;
    std::string hoverLetter; // what its release would type
    bool isDisabled = false;
};

} // namespace client
