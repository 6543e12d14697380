#pragma once

#include "ui/BaseDialog.h"

#include <map>

namespace client {

/// The open dialog of each layer, and the dialogs that wait for that layer. Layer 0 is the lowest. Layers are created
/// when needed and never removed.
class DialogLayers {
public:
    using Params = std::shared_ptr<BaseDialogParams>;

    explicit DialogLayers(platform::Node& canvas) : canvas(canvas) { AddLayer(); }

    /// Returns the lowest empty layer above the topmost dialog. Creates one if necessary.
    int GetNextEmptyLayerOnTop();
    bool HasHigherDialogThanLayer(int layer) const;
    BaseDialog* DialogOn(int layer) const;
    BaseDialog* Topmost() const;
    std::vector<BaseDialog*> AllFromTop() const;

    platform::Node& NodeOf(int layer) const { return *layers.at(layer).node; }
    void SetDialog(int layer, BaseDialog& dialog) { layers.at(layer).dialog = dialog; }
    void Remove(const BaseDialog& dialog);

    void Queue(Params parameters) { layers.at(parameters->DialogLayer).queue.push_back(std::move(parameters)); }
    /// Returns the parameters of the next dialog that can open now, and removes them from the queue. Returns null if
    /// there is none.
    Params TakeNextQueued();
    const std::vector<Params>& QueuedOn(int layer) const { return layers.at(layer).queue; }
    int Count() const { return int(layers.size()); }

private:
    struct Layer {
        platform::Ref<platform::Node> node;
        platform::Ref<BaseDialog> dialog;
        std::vector<Params> queue;
    };
    void AddLayer();

    platform::Ref<platform::Node> canvas;
    std::vector<Layer> layers;
};

} // namespace client
