#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/clues/HintIcons.h"

namespace client {

/// Shows the selected clue large, between two arrows to its neighbours.
class ClueContainer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    struct Calls {
        std::function<void()> onLeft, onRight, onClueTapped;
    };
    void Init(Calls newCalls) { calls = std::move(newCalls); }
    void Render(const game::QuibbletHint& hint, const std::string& locale);

private:
    void OnCreated() override;
    void ShowPictureOrText();
    void Call(const std::function<void()>& call) const;
    void OnLeftClueTapped() { Call(calls.onLeft); }
    void OnRightClueTapped() { Call(calls.onRight); }
    void OnClueTapped() { Call(calls.onClueTapped); }

    platform::Ref<platform::Text> ClueText;
    platform::Ref<QuibbletsHintIcon> ClueIcon;
    platform::Ref<platform::Node> ArrowRight, ArrowDown;
    Calls calls;
};

} // namespace client
