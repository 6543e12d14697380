#include "ui/DialogLayers.h"

#include "ui/DialogScreen.h"

namespace client {

using platform::Node, platform::Vec2;

namespace {

/// Dialogs are drawn for phones. On a lower screen, such as a tablet's, they become smaller: only as much as they must
/// to have room, so that all can be read.
class DialogScreen : public platform::Component {
    void OnCreated() override { Fit(); }
    void OnFrame() override { // before what lies on it looks at its room
        if (node->Parent()->Size() != lastRoom) Fit();
    }
    void OnLateFrame() override { Fit(); } // once a new dialog has its size

    void Fit() {
        constexpr float phone = 2400, mostOnTablets = .9f, around = 380;
        const Vec2 room = node->Parent()->Size();
        const Node* dialog = node->ChildCount() > 0 ? &node->Child(node->ChildCount() - 1) : nullptr;
        if (room.y <= 0 || (dialog == lastDialog && room == lastRoom)) return;
        lastDialog = dialog;
        lastRoom = room;
        float scale = std::min(1.f, room.y / phone);
        // A panel that asks for its own height; others take what there is.
        const Node* panel = dialog ? dialog->Find("panel") : nullptr;
        if (scale < mostOnTablets && panel && panel->Parent() == dialog && panel->AnchorMin().y == panel->AnchorMax().y)
            scale = std::clamp(room.y / (panel->Size().y + around), scale, mostOnTablets);
        node->SetAnchors({.5f, .5f}, {.5f, .5f});
        node->SetSize(room / scale);
        node->SetScale(scale);
    }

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
