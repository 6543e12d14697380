#pragma once

#include "platform/draw/Text.h"
#include "platform/input/PointerEvents.h"
#include "platform/input/TextEdit.h"

namespace platform {

/// A text input. A tap gives it the focus, until something else is tapped or the done key is pressed.
class TextField : public Component, public PointerClickHandler, public TypingHandler {
public:
    static void Describe(Description& d);

    Ref<Text> label;       ///< shows the text of the field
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

    /// Emitted when the player or the code has changed the text.
    Signal<const std::string&> changed;
    /// Emitted when the player presses the done key. If nothing listens to this signal, the key moves the focus to the
    /// next field instead. In the last field, it emits Input::formCompleted.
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
    /// Scrolls a text that is longer than its label, so that the caret is visible. Without the focus, scrolls back to
    /// the beginning.
    void ScrollToCaret();
    std::string DisplayedText(int characters) const;
    /// Returns the rectangle of the caret after the first `character` characters. It is relative to the upper left
    /// corner of the label, and y grows upwards.
    Rect CaretAt(int character) const;
    int CharacterAt(Vec2 pointOnScreen) const;
    /// Returns all fields of the page that the player can fill in; empty if this is the only one.
    std::vector<TextField*> FieldsOfPage() const;
    /// Focuses the next field of the page; after the last one, the first.
    void FocusNext();
    void Submit();

    TextEdit edit;
    Ref<Node> caret;
    float scrollOffset = 0; // distance that the text is moved to the left, in units
};

} // namespace platform
