#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/Button.h"

namespace platform {

/// Shows one of several texts; a tap opens the list of all. Without a list in its layout a tap goes on to the next.
class Dropdown : public Button {
public:
    static void Describe(Description& d);

    Ref<Text> caption; ///< the chosen one
    Ref<Node> list;    ///< shown while it is open
    Ref<Button> item;  ///< in the list: copied for each option, with a Text on it or below it
    std::vector<std::string> options;

    int Index() const { return index; }
    void SetIndex(int value);
    /// By hand or by code.
    Signal<int> changed;

    bool IsOpen() const { return list && list->IsActive(); }
    void Close();

private:
    void OnCreated() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnTapped() override;
    void Show();

    int index = 0;
    std::vector<Ref<Node>> items;
};

} // namespace platform
