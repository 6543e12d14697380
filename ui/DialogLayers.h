#pragma once

#include "ui/BaseDialog.h"

#include <map>

namespace client {

/// Which dialog is shown on which layer, and what waits for one. Layers are numbered from 0, each above the one before;
/// they are made when needed and stay.
class DialogLayers {
public:
    using Params = std::shared_ptr<BaseDialogParams>;

    explicit DialogLayers(platform::Node& canvas) : canvas(canvas) { AddLayer(); }

    /// The lowest empty layer above the highest dialog; made when there is none.
    int GetNextEmptyLayerOnTop();
    bool HasHigherDialogThanLayer(int layer) const;
    BaseDialog* DialogOn(int layer) const;
    /// The dialog that lies above all others.
    BaseDialog* Topmost() const;
    std::vector<BaseDialog*> AllFromTop() const;

    platform::Node& NodeOf(int layer) const { return *layers.at(layer).node; }
    void Place(int layer, BaseDialog& dialog) { layers.at(layer).dialog = dialog; }
    void Free(const BaseDialog& dialog);

    void Queue(Params parameters) { layers.at(parameters->DialogLayer).waiting.push_back(std::move(parameters)); }
    /// The oldest that waits above every open dialog; null when there is none.
    Params TakeNextWaiting();
    const std::vector<Params>& WaitingOn(int layer) const { return layers.at(layer).waiting; }
    int Count() const { return int(layers.size()); }

private:
    struct Layer {
        platform::Ref<platform::Node> node;
        platform::Ref<BaseDialog> dialog;
        std::vector<Params> waiting;
    };
    void AddLayer();

    platform::Ref<platform::Node> canvas;
    std::vector<Layer> layers;
};

} // namespace client
