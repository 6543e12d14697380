#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/clues/HintIcons.h"

namespace client {

/// Shows the selected clue in large type, with arrows to the previous and the next clue.
class ClueContainer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    struct Callbacks {
        std::function<void()> onLeft, onRight, onClueTapped;
    };
    void Init(Callbacks newCallbacks) { callbacks = std::move(newCallbacks); }
    void Render(const game::QuibbletHint& hint, const std::string& locale);

private:
    void OnCreated() override;
    void ShowPictureOrText();
    void RunCallback(const std::function<void()>& callback) const;
    void OnLeftClueTapped() { RunCallback(callbacks.onLeft); }
    void OnRightClueTapped() { RunCallback(callbacks.onRight); }
    void OnClueTapped() { RunCallback(callbacks.onClueTapped); }

    platform::Ref<platform::Text> ClueText;
    platform::Ref<QuibbletsHintIcon> ClueIcon;
    platform::Ref<platform::Node> ArrowRight, ArrowDown;
    Callbacks callbacks;
};

} // namespace client
