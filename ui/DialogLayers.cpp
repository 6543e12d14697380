#include "ui/DialogLayers.h"

#include "platform/draw/NodeTransition.h"
#include "ui/DialogScreen.h"

namespace client {

using platform::Node, platform::Vec2;

namespace {

/// Scales dialogs down on screens that are wider in relation to their height than a phone's, such as those of tablets.
/// A dialog with a low panel is scaled down less.
class DialogScreen : public platform::Component {
    void OnCreated() override { FitScreen(); }
    void OnFrame() override { FitScreen(); }     // runs before the dialogs read the size of the screen
    void OnLateFrame() override { FitDialog(); } // runs after the dialog's size has been computed

    void FitScreen() {
        constexpr float phoneHeight = 2400;
        const Vec2 parentSize = node->Parent()->Size();
        if (parentSize.y <= 0 || parentSize == lastParentSize) return;
        lastParentSize = parentSize;
        lastDialog = nullptr;
        ApplyScale(baseScale = std::min(1.f, parentSize.y / phoneHeight));
    }

    void FitDialog() {
        constexpr float maxTabletScale = .78f, margin = 380;
        const Node* dialog = nullptr;
        for (int i = node->ChildCount(); i-- > 0 && !dialog;)
            if (!node->Child(i).Get<platform::NodeSnapshot>()) dialog = &node->Child(i);
        if (dialog == std::exchange(lastDialog, dialog)) return;
        float scale = baseScale;
        // A dialog with a low panel gets a larger scale than `baseScale`. This requires a panel with a fixed height.
        const Node* panel = dialog ? dialog->Find("panel") : nullptr;
        if (scale < maxTabletScale && panel && panel->Parent() == dialog &&
            panel->AnchorMin().y == panel->AnchorMax().y)
            scale = std::clamp(lastParentSize.y / (panel->Size().y + margin), scale, maxTabletScale);
        ApplyScale(scale);
    }

    void ApplyScale(float scale) {
        node->SetAnchors({.5f, .5f}, {.5f, .5f});
        node->SetSize(lastParentSize / scale);
        node->SetScale(scale);
    }

    float baseScale = 1;
    const Node* lastDialog = nullptr;
    Vec2 lastParentSize{-1, -1};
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
        if (DialogOn(higher) || !QueuedOn(higher).empty()) return true;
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

void DialogLayers::Remove(const BaseDialog& dialog) {
    for (Layer& layer : layers)
        if (layer.dialog == &dialog) layer.dialog = nullptr;
}

DialogLayers::Params DialogLayers::TakeNextQueued() {
    for (int layer = Count() - 1; layer >= 0 && !DialogOn(layer); --layer) {
        auto& queue = layers[layer].queue;
        if (queue.empty()) continue;
        Params next = std::move(queue.front());
        queue.erase(queue.begin());
        return next;
    }
    return nullptr;
}

} // namespace client
