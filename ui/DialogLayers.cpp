#include "ui/DialogLayers.h"

#include "platform/draw/NodeTransition.h"
#include "ui/DialogScreen.h"

namespace client {

using platform::Node, platform::Vec2;

namespace {

/// Scales dialogs down on screens with a lower aspect ratio than a phone's, such as a tablet's, but no more than
/// necessary.
class DialogScreen : public platform::Component {
    void OnCreated() override { FitRoom(); }
    void OnFrame() override { FitRoom(); }       // before the dialogs read their size
    void OnLateFrame() override { FitDialog(); } // after the dialog has its size

    void FitRoom() {
        constexpr float phone = 2400;
        const Vec2 room = node->Parent()->Size();
        if (room.y <= 0 || room == lastRoom) return;
        lastRoom = room;
        lastDialog = nullptr;
        ApplyScale(smallest = std::min(1.f, room.y / phone));
    }

    void FitDialog() {
        constexpr float maxTabletScale = .78f, around = 380;
        const Node* dialog = nullptr;
        for (int i = node->ChildCount(); i-- > 0 && !dialog;)
            if (!node->Child(i).Get<platform::NodeSnapshot>()) dialog = &node->Child(i);
        if (dialog == std::exchange(lastDialog, dialog)) return;
        float scale = smallest;
        // Only for panels with a height of their own; others stretch to the screen.
        const Node* panel = dialog ? dialog->Find("panel") : nullptr;
        if (scale < maxTabletScale && panel && panel->Parent() == dialog &&
            panel->AnchorMin().y == panel->AnchorMax().y)
            scale = std::clamp(lastRoom.y / (panel->Size().y + around), scale, maxTabletScale);
        ApplyScale(scale);
    }

    void ApplyScale(float scale) {
        node->SetAnchors({.5f, .5f}, {.5f, .5f});
        node->SetSize(lastRoom / scale);
        node->SetScale(scale);
    }

    float smallest = 1;
    const Node* lastDialog = nullptr;
    Vec2 lastRoom{-1, -1};
};

} // namespace

Node& AddDialogScreen(const std::string& name, Node& canvas) {
    Node& node = Node::Create(name, &canvas);
    node.Stretch();
    node.Add<DialogScreen>();
    return node;
}

void DialogLayers::AddLayer() { layers.push_back({AddDialogScreen(std::to_string(layers.size()), *canvas), {}, {}}); }

BaseDialog* DialogLayers::DialogOn(int layer) const { return layers.at(layer).dialog.Get(); }

int DialogLayers::GetNextEmptyLayerOnTop() {
    int layer = Count();
    while (layer > 0 && !DialogOn(layer - 1)) --layer;
    if (layer == Count()) AddLayer();
    return layer;
}

bool DialogLayers::HasHigherDialogThanLayer(int layer) const {
    if (layer < 0 || layer >= Count()) return true;
    for (int higher = layer + 1; higher < Count(); ++higher)
        if (DialogOn(higher) || !WaitingOn(higher).empty()) return true;
    return false;
}

std::vector<BaseDialog*> DialogLayers::AllFromTop() const {
    std::vector<BaseDialog*> dialogs;
    for (int layer = Count() - 1; layer >= 0; --layer)
        if (BaseDialog* dialog = DialogOn(layer)) dialogs.push_back(dialog);
    return dialogs;
}

BaseDialog* DialogLayers::Topmost() const {
    const auto dialogs = AllFromTop();
    return dialogs.empty() ? nullptr : dialogs.front();
}

void DialogLayers::Free(const BaseDialog& dialog) {
    for (Layer& layer : layers)
        if (layer.dialog == &dialog) layer.dialog = nullptr;
}

DialogLayers::Params DialogLayers::TakeNextWaiting() {
    for (int layer = Count() - 1; layer >= 0 && !DialogOn(layer); --layer) {
        auto& waiting = layers[layer].waiting;
        if (waiting.empty()) continue;
        Params next = std::move(waiting.front());
        waiting.erase(waiting.begin());
        return next;
    }
    return nullptr;
}

} // namespace client
