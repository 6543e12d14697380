#include "platform/widgets/TextField.h"

#include "platform/draw/Image.h"
#include "platform/input/Input.h"
#include "platform/scene/Description.h"

namespace platform {

void TextField::Describe(Description& d) {
    d.Event<&TextField::changed>("changed");
    d.Event<&TextField::submitted>("submit");
    d.Event<&TextField::focusGained>("focus");
    d.Event<&TextField::editingEnded>("end");
    d.Optional<&TextField::label, &TextField::placeholder, &TextField::maxLength, &TextField::hidesText,
               &TextField::hasSeveralLines, &TextField::interactable>();
}

bool TextField::HasFocus() const { return Input::Get().Selected() == node.Get(); }
void TextField::Focus() { Input::Get().Select(node.Get()); }

void TextField::SetText(std::string value) {
    Apply();
    if (value == edit.text) return;
    edit.Set(std::move(value));
    Show();
    changed(edit.text);
}

void TextField::Apply() {
    edit.maxLength = maxLength;
    edit.hasSeveralLines = hasSeveralLines;
}

void TextField::OnPointerClick(PointerEvent&) {
    if (interactable) Focus();
}

void TextField::OnSelected(bool selected) {
    Show();
    if (selected)
        focusGained();
    else
        editingEnded(edit.text);
}

void TextField::OnDisabled() {
    if (HasFocus()) Input::Get().Select(nullptr);
}

void TextField::OnKey(Key key) {
    Apply();
    if (key == Key::Enter) {
        submitted(edit.text);
        if (HasFocus()) Input::Get().Select(nullptr);
        return;
    }
    const bool isChanged = edit.Press(key);
    Show();
    if (isChanged) changed(edit.text);
}

void TextField::OnTyped(const std::string& typed) {
    Apply();
    if (!edit.Type(typed)) return;
    Show();
    changed(edit.text);
}

/// The first characters as they are shown: hidden ones as dots, and nothing that would be taken for a tag.
std::string TextField::Shown(int characters) const {
    std::string shown;
    for (int i = 0; i < characters; ++i) {
        const size_t from = OffsetOf(edit.text, i);
        shown += hidesText ? "•" : edit.text.substr(from, OffsetOf(edit.text, i + 1) - from);
        if (shown.back() == '<') shown += "\u2060"; // invisible
    }
    return shown;
}

void TextField::Show() {
    if (label) label->SetText(Shown(CountCharacters(edit.text)));
    if (placeholder) placeholder->SetActive(edit.text.empty() && !HasFocus());
    if (caret) caret->SetActive(HasFocus());
}

void TextField::OnLateFrame() {
    if (!HasFocus() || !label) return;
    if (!caret) {
        caret = Node::Create("caret", label->node.Get());
        caret->Add<Image>();
        caret->SetAnchors({0, 1}, {0, 1});
    }
    // Behind the same words in the same line, wherever that line stands.
    const TextLayout& whole = label->Layout();
    TextStyle style = label->GetStyle();
    style.size = whole.FontSize();
    style.smallest = 0;
    const auto before = TextLayout::Make(Shown(edit.caret), style, label->node->Size());
    const float size = whole.FontSize(), room = label->node->Size().x;
    float x = style.align == TextAlign::Left ? 0 : style.align == TextAlign::Centre ? room / 2 : room;
    float baseline = label->node->Size().y / 2 + size * .35f;
    if (const auto lines = whole.Lines(); !edit.text.empty() && !lines.empty() && !before->Lines().empty()) {
        const auto& line = lines[std::min(lines.size(), before->Lines().size()) - 1];
        x = line.place.x + (edit.caret > 0 ? before->Lines().back().place.width : 0);
        baseline = line.baseline;
    }
    Rect place{x - 2, -baseline - size * .2f, 4, size * 1.05f};
    if (edit.isAllMarked) {
        const auto byLine = whole.Lines() | std::views::transform(&TextLayout::Line::place);
        const float left = std::ranges::min(byLine | std::views::transform(&Rect::x));
        const float right = std::ranges::max(byLine | std::views::transform(&Rect::Right));
        const float top = -whole.Lines().front().baseline + size * .85f;
        const float bottom = -whole.Lines().back().baseline - size * .2f;
        place = {left, bottom, right - left, top - bottom};
    }
    caret->Get<Image>()->SetColour(label->GetColour().WithOpacity(edit.isAllMarked ? .25f : 1));
    caret->SetOffsets({place.x, place.y}, {place.Right(), place.Top()});
}

} // namespace platform
