#pragma once

#include "platform/draw/Text.h"
#include "platform/input/PointerEvents.h"
#include "platform/input/TextEdit.h"

namespace platform {

/// A text that the player types: after a tap on it, until something else is tapped or the done key is pressed.
class TextField : public Component, public PointerClickHandler, public TypingHandler {
public:
    static void Describe(Description& d);

    Ref<Text> label;       ///< shows what was typed
    Ref<Node> placeholder; ///< shown while there is nothing
    int maxLength = 0;     ///< in characters; 0: any
    bool hidesText = false;
    bool hasSeveralLines = false;
    bool interactable = true;

    const std::string& GetText() const { return edit.text; }
    void SetText(std::string text);
    bool HasFocus() const;
    void Focus();
    /// What "copy" takes along: nothing of a password.
    std::string MarkedText() const;

    /// By typing or by code.
    Signal<const std::string&> changed;
    /// The done key; the end of editing follows. Where nobody listens, it leads to the next field of the form, and from
    /// the last one to `Input::formFilled`.
    Signal<const std::string&> submitted;
    Signal<> focusGained;
    Signal<const std::string&> editingEnded;

    bool InvitesTouches() const override { return interactable; }
    void OnPointerClick(PointerEvent& event) override;
    void OnSelected(bool selected) override;
    void OnKey(Key key) override;
    void OnTyped(const std::string& text) override;

private:
    void OnCreated() override { Show(); }
    void OnDisabled() override;
    void OnLateFrame() override;
    void Apply();
    void Show();
    /// A text that is longer than its label moves along with the caret; at rest it shows its beginning.
    void Scroll();
    std::string Shown(int characters) const;
    /// The place before that character, in the label: from its upper left, y growing upwards.
    Rect CaretAt(int character) const;
    int CharacterAt(Vec2 pointOnScreen) const;
    /// None where it stands alone.
    std::vector<TextField*> FieldsOfPage() const;
    /// From the last field of a page to its first.
    void FocusNext();
    void Finish();

    TextEdit edit;
    Ref<Node> caret;
    float scrolled = 0; // to the left
};

} // namespace platform
