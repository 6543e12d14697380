#pragma once

#include "platform/draw/Image.h"
#include "platform/input/PointerEvents.h"
#include "platform/widgets/Button.h"
#include "ui/keyboard/PhysicalKeyboardInput.h"
#include "ui/keyboard/WordlyKeyboardHover.h"

namespace client {

struct Features;
void RegisterKeyboard(Features& features);

/// A key for one letter, or for a group of letters such as "eéè". An indicator on the key of a group shows the best
/// state of its other letters.
class WordlyKeyboardButton : public LetterLook {
public:
    static void Describe(platform::Description& d);

    /// `subLetters` are the letters of a group. Empty for a key with a single letter.
    void Init(const std::string& letter, std::vector<std::string> subLetters);
    const std::vector<std::string>& SubLetters() const { return subLetters; }
    void SetLetterStates(const WordlyLetterStatesByLetter& states);

private:
    platform::Ref<platform::Image> SubLettersIndicator;
    platform::Colour inWordColor, correctColor;
    std::optional<platform::Colour> normalColor;
    std::vector<std::string> subLetters;
};

/// The on-screen keyboard below a puzzle. A letter is typed when the finger is lifted from its key.
class WordlyKeyboard : public PhysicalKeyboardInput,
                       public platform::PointerDownHandler,
                       public platform::PointerUpHandler,
                       public platform::DragHandler {
public:
    static void Describe(platform::Description& d);

    struct Callbacks {
        std::function<void(const std::string& letter)> onLetter; // `letter` is in lower case
        std::function<void()> onDelete, onEnter, onZoom;
    };
    /// Sets the callbacks and resets the keyboard. The keys for enter, delete and zoom are hidden if they have no
    /// callback. Can be called again for each board.
    void Init(Callbacks callbacks);

    /// The language of the boards that the keyboard is for, such as "en-US".
    const std::string& Locale() const { return locale; }
    const std::vector<std::string>& AllLetters() const { return letters; }
    void UpdateLetterStates(const WordlyLetterStatesByLetter& updated);
    void ResetLetterStates();
    /// Sets the picture of the zoom key: "zoom out" if the board is zoomed in, otherwise "zoom in".
    void SetZoomedIn(bool isZoomedIn);
    /// Turns the highlight of the enter key on or off. The key also works without the highlight.
    void SetEnterEnabled(bool enabled);
    void SetInputDisabled(bool disabled) { isDisabled = disabled; }

    void OnEnterKeyPressed() { Call(callbacks.onEnter); }
    void OnDeleteKeyPressed();
    void OnZoomKeyPressed() { Call(callbacks.onZoom); }

    bool ReactsToTaps() const override { return !isDisabled; }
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
    /// Assigns the letters to the keys.
    void ReadLetters();
    WordlyKeyboardButton* KeyUnder(const platform::PointerEvent& event) const;
    void Hover(const platform::PointerEvent& event);
    void HoverEnd();

    std::string locale = "en-US";
    /// The letters of the keys, in order; a group such as "[eeéè]" is a single key.
    std::string keyboardLetters;
    std::vector<platform::Ref<WordlyKeyboardButton>> LetterKeys;
    platform::Ref<WordlyKeyboardHover> hover;
    platform::Ref<platform::Node> EnterKey, DeleteKey, HelpKey, enterActive, zoomIn, zoomOut;

    Callbacks callbacks;
    std::vector<std::string> letters;
    WordlyLetterStatesByLetter letterStates;
    std::optional<int> pointer; // id of the finger that touches the keyboard
    platform::Ref<WordlyKeyboardButton> curDownKey;
    std::string hoverLetter; // the letter that is typed when the finger is lifted
    bool isDisabled = false;
};

} // namespace client
