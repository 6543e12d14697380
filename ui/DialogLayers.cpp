#include "ui/DialogLayers.h"

#include "ui/widgets/TallScreen.h"

namespace client {

using platform::Node;

void DialogLayers::AddLayer() {
    Node& node = Node::Create(std::to_string(layers.size()), canvas.Get());
    node.Stretch();
    node.Add<TallScreen>();
    layers.push_back({node, {}, {}});
}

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
