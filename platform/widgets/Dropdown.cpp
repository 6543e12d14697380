#include "platform/widgets/Dropdown.h"

#include "platform/input/Input.h"
#include "platform/scene/Description.h"

namespace platform {

void Dropdown::Describe(Description& d) {
    Button::Describe(d);
    d.Event<&Dropdown::changed>("changed");
    d.Optional<&Dropdown::caption, &Dropdown::list, &Dropdown::item, &Dropdown::options, &Dropdown::index>();
}

void Dropdown::OnCreated() {
    Close();
    if (item) item->node->SetActive(false);
    UpdateCaption();
}

void Dropdown::OnDisabled() {
    Button::OnDisabled();
    Close();
}

void Dropdown::SetIndex(int value) {
    value = std::clamp(value, 0, std::max(0, int(options.size()) - 1));
    if (value == index) return;
    index = value;
    UpdateCaption();
    changed(index);
}

void Dropdown::UpdateCaption() {
    if (caption) caption->SetText(index < int(options.size()) ? options[size_t(index)] : "");
}

void Dropdown::Close() {
    if (list) list->SetActive(false);
    for (const auto& each : std::exchange(items, {})) Destroy(each);
}

void Dropdown::OnTapped() {
    if (options.empty()) return;
    if (!list || !item) return SetIndex((index + 1) % int(options.size()));
    if (IsOpen()) return Close();
    for (int i = 0; i < int(options.size()); ++i) {
        Node& copy = Copy(*item->node, item->node->Parent());
        if (auto* text = copy.GetBelow<Text>()) text->SetText(options[size_t(i)]);
        copy.Get<Button>()->tapped.Add(*this, [this, i] {
            Close();
            SetIndex(i);
        });
        copy.SetActive(true);
        items.push_back(copy);
    }
    list->SetActive(true);
}

void Dropdown::OnFrame() {
    Button::OnFrame();
    if (IsOpen() && Input::Get().IsTouchedOutside({&*node, &*list})) Close();
}

} // namespace platform
