#pragma once

#include "platform/draw/Text.h"
#include "platform/input/PointerEvents.h"
#include "platform/input/TextEdit.h"

namespace platform {

/// A text input. A tap gives it the focus, until something else is tapped or the done key is pressed.
class TextField : public Component, public PointerClickHandler, public TypingHandler {
public:
    static void Describe(Description& d);

    Ref<Text> label;       ///< shows what was typed
    Ref<Node> placeholder; ///< shown while the text is empty and has no focus
    int maxLength = 0;     ///< in characters; 0 for no limit
    bool isPassword = false;
    bool isMultiline = false;
    bool interactable = true;

    const std::string& GetText() const { return edit.text; }
    void SetText(std::string text);
    bool HasFocus() const;
    void Focus();
    /// Returns the selected text, for copying; empty for a password.
    std::string SelectedText() const;

    /// Sent after a change by typing or by code.
    Signal<const std::string&> changed;
    /// Sent when the done key is pressed, before `editingEnded`. Without listeners, the focus moves to the next field
    /// of the form, and after the last one `Input::formCompleted` is sent.
    Signal<const std::string&> submitted;
    Signal<> focusGained;
    Signal<const std::string&> editingEnded;

    bool ReactsToTaps() const override { return interactable; }
    void OnPointerClick(PointerEvent& event) override;
    void OnSelected(bool selected) override;
    void OnKey(Key key) override;
    void OnTyped(const std::string& text) override;

private:
    void OnCreated() override { UpdateDisplay(); }
    void OnDisabled() override;
    void OnLateFrame() override;
    void UpdateLimits();
    void UpdateDisplay();
    /// A text that is longer than its label scrolls with the caret; without the focus it shows its beginning.
    void ScrollToCaret();
    std::string DisplayedText(int characters) const;
    /// Returns the caret's rectangle before that character, from the label's upper left, y growing upwards.
    Rect CaretAt(int character) const;
    int CharacterAt(Vec2 pointOnScreen) const;
    /// Returns all fields of the page; empty if this is the only one.
    std::vector<TextField*> FieldsOfPage() const;
    /// Focuses the next field of the page; after the last one, the first.
    void FocusNext();
    void Submit();

    TextEdit edit;
    Ref<Node> caret;
    float scrollOffset = 0; // distance that the text is moved to the left, in units
};

} // namespace platform
