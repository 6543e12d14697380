#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/Button.h"

namespace platform {

/// Shows one of several options; the player taps it to choose another one.
class Dropdown : public Button {
public:
    static void Describe(Description& d);

    Ref<Text> caption; ///< shows the chosen option
    Ref<Node> list;    ///< shown while the dropdown is open
    Ref<Button> item;  ///< template in the list, with a Text on it or below it; copied for each option
    std::vector<std::string> options;

    int Index() const { return index; }
    void SetIndex(int value);
    /// Sent when the selected option has changed, either by a tap or by SetIndex.
    Signal<int> changed;

    bool IsOpen() const { return list && list->IsActive(); }
    void Close();

private:
    void OnCreated() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnTapped() override;
    void UpdateCaption();

    int index = 0;
    std::vector<Ref<Node>> items;
};

} // namespace platform
