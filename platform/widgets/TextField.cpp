#include "platform/widgets/TextField.h"

#include "platform/draw/Image.h"
#include "platform/input/Hits.h"
#include "platform/input/Input.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

void TextField::Describe(Description& d) {
    d.Event<&TextField::changed>("changed");
    d.Event<&TextField::submitted>("submit");
    d.Event<&TextField::focusGained>("focus");
    d.Event<&TextField::editingEnded>("end");
    d.Optional<&TextField::label, &TextField::placeholder, &TextField::maxLength, &TextField::isPassword,
               &TextField::isMultiline, &TextField::interactable>();
}

bool TextField::HasFocus() const { return Input::Get().Selected() == node.Get(); }
void TextField::Focus() { Input::Get().Select(node.Get()); }

void TextField::SetText(std::string value) {
    UpdateLimits();
    if (value == edit.text) return;
    edit.Set(std::move(value));
    UpdateDisplay();
    changed(edit.text);
}

void TextField::UpdateLimits() {
    edit.maxLength = maxLength;
    edit.isMultiline = isMultiline;
}

std::string TextField::SelectedText() const { return edit.isAllSelected && !isPassword ? edit.text : ""; }

void TextField::OnPointerClick(PointerEvent& event) {
    if (!interactable) return;
    Focus();
    edit.isAllSelected = false;
    if (label) edit.caret = CharacterAt(event.position);
}

std::vector<TextField*> TextField::FieldsOfPage() const {
    const auto canBeTyped = [](const TextField* field) {
        const Corners corners = field->node->WorldCorners();
        const Node* top = TopNodeAt(Engine::Get().WorldToScreen((corners[0] + corners[2]) * .5f));
        return field->IsLive() && field->interactable && top && top->IsWithin(*field->node);
    };
    for (const Node* page = node->Parent(); page; page = page->Parent()) {
        auto fields = page->GetAllBelow<TextField>();
        std::erase_if(fields, [&](const TextField* field) { return field != this && !canBeTyped(field); });
        if (fields.size() > 1) return fields;
    }
    return {};
}

void TextField::FocusNext() {
    const auto fields = FieldsOfPage();
    if (fields.empty()) return;
    const auto next = std::ranges::find(fields, this) + 1;
    (next == fields.end() ? fields.front() : *next)->Focus();
}

void TextField::Submit() {
    if (!submitted.IsEmpty()) {
        submitted(edit.text);
        if (HasFocus()) Input::Get().Select(nullptr);
        return;
    }
    if (const auto fields = FieldsOfPage(); !fields.empty() && fields.back() != this) return FocusNext();
    Input::Get().Select(nullptr);
    Input::Get().formCompleted(*node);
}

void TextField::OnSelected(bool selected) {
    UpdateDisplay();
    if (selected)
        focusGained();
    else
        editingEnded(edit.text);
}

void TextField::OnDisabled() {
    if (HasFocus()) Input::Get().Select(nullptr);
}

void TextField::OnKey(Key key) {
    UpdateLimits();
    if (key == Key::Enter) return Submit();
    const bool isChanged = edit.Press(key);
    UpdateDisplay();
    if (isChanged) changed(edit.text);
}

void TextField::OnTyped(const std::string& typed) {
    if (typed == "\t") return FocusNext();
    UpdateLimits();
    if (!edit.Type(typed)) return;
    UpdateDisplay();
    changed(edit.text);
}

/// Returns the first `characters` characters of the text as they are displayed, such as dots for a password.
std::string TextField::DisplayedText(int characters) const {
    std::string shown;
    for (int i = 0; i < characters; ++i) {
        const size_t from = OffsetOf(edit.text, i);
        shown += isPassword ? "•" : edit.text.substr(from, OffsetOf(edit.text, i + 1) - from);
        if (shown.back() == '<') shown += "\u2060"; // invisible, so that no tag begins here
    }
    return shown;
}

void TextField::UpdateDisplay() {
    if (label) label->SetText(DisplayedText(CountCharacters(edit.text)));
    if (placeholder) placeholder->SetActive(edit.text.empty() && !HasFocus());
    if (caret) caret->SetActive(HasFocus());
}

void TextField::ScrollToCaret() {
    float target = 0;
    if (const auto lines = label->Layout().Lines(); HasFocus() && !lines.empty()) {
        const float labelWidth = label->node->Size().x;
        const Rect caretBounds = CaretAt(edit.caret);
        const float end = std::max(lines.front().bounds.Right(), caretBounds.Right());
        target = std::clamp(scrollOffset, caretBounds.Right() - labelWidth, caretBounds.x);
        target = std::clamp(target, std::min(0.f, lines.front().bounds.x), std::max(0.f, end - labelWidth));
    }
    if (target == scrollOffset) return;
    label->node->SetAnchoredPosition(label->node->AnchoredPosition() + Vec2{scrollOffset - target, 0});
    scrollOffset = target;
}

void TextField::OnLateFrame() {
    if (!label) return;
    ScrollToCaret();
    if (!HasFocus()) return;
    if (!caret) {
        caret = Node::Create("caret", label->node.Get());
        caret->Add<Image>();
        caret->SetAnchors({0, 1}, {0, 1});
    }
    const TextLayout& layout = label->Layout();
    Rect bounds = CaretAt(edit.caret);
    if (edit.isAllSelected) {
        const auto lineBounds = layout.Lines() | std::views::transform(&TextLayout::Line::bounds);
        const float left = std::ranges::min(lineBounds | std::views::transform(&Rect::x));
        const float right = std::ranges::max(lineBounds | std::views::transform(&Rect::Right));
        const float top = -layout.Lines().front().baseline + layout.FontSize() * .85f;
        const float bottom = -layout.Lines().back().baseline - layout.FontSize() * .2f;
        bounds = {left, bottom, right - left, top - bottom};
    }
    caret->Get<Image>()->SetColour(label->GetColour().WithOpacity(edit.isAllSelected ? .25f : 1));
    caret->SetOffsets({bounds.x, bounds.y}, {bounds.Right(), bounds.Top()});
}

Rect TextField::CaretAt(int character) const {
    const TextLayout& layout = label->Layout();
    TextStyle style = label->GetStyle();
    style.size = layout.FontSize();
    style.smallest = 0;
    const auto textBefore = TextLayout::Make(DisplayedText(character), style, label->node->Size());
    const float size = layout.FontSize(), labelWidth = label->node->Size().x;
    float x = style.align == TextAlign::Left ? 0 : style.align == TextAlign::Centre ? labelWidth / 2 : labelWidth;
    float baseline = label->node->Size().y / 2 + size * .35f;
    if (const auto lines = layout.Lines(); !edit.text.empty() && !lines.empty() && !textBefore->Lines().empty()) {
        const auto& line = lines[std::min(lines.size(), textBefore->Lines().size()) - 1];
        x = line.bounds.x + (character > 0 ? textBefore->Lines().back().bounds.width : 0);
        baseline = line.baseline;
    }
    return {x - 2, -baseline - size * .2f, 4, size * 1.05f};
}

int TextField::CharacterAt(Vec2 pointOnScreen) const {
    const int end = CountCharacters(edit.text);
    const auto inLabel = Engine::Get().ScreenToLocal(pointOnScreen, *label->node);
    if (!inLabel) return end;
    const Rect labelRect = label->node->LocalRect();
    const Vec2 point{inLabel->x - labelRect.x, inLabel->y - labelRect.Top()};
    const auto distance = [&](int character) { // a character on another line has a large distance
        const Rect bounds = CaretAt(character);
        const float beside = std::max({0.f, bounds.y - point.y, point.y - bounds.Top()});
        return std::abs(bounds.x + 2 - point.x) + beside * 100;
    };
    int nearest = end;
    float nearestDistance = distance(end);
    for (int i = 0; i < end; ++i)
        if (const float candidateDistance = distance(i); candidateDistance < nearestDistance) {
            nearestDistance = candidateDistance;
            nearest = i;
        }
    return nearest;
}

} // namespace platform
