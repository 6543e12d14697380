#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Lets the player choose the size of the board. The layout decides which sizes are offered.
class DifficultyWidget : public platform::Component {
public:
    void Init(const std::string& chosen, std::function<void(const std::string&)> onChosen);

    static void Describe(platform::Description& d);

private:
    void Choose(const std::string& difficulty);
    void OnCasualClicked() { Choose("Easy"); }
    void OnClassicClicked() { Choose("Medium"); }
    void OnStandardClicked() { Choose("Hard"); }

    platform::Ref<StateSwitch> sizeSwitch; // states: Easy, Medium, Hard
    platform::Ref<platform::Text> Easy, Medium, Hard;
    std::function<void(const std::string&)> notifyChosen;
};

/// Shows the icon of this difficulty, such as "Easy".
void SetDifficultyIcon(platform::Image& icon, const std::string& difficulty);

} // namespace client
