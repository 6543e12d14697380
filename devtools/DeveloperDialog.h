#pragma once

#include "devtools/DeveloperTools.h"
#include "platform/draw/Text.h"
#include "platform/widgets/ScrollView.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A button on a page of the developer tools.
class DeveloperButtonView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(const DeveloperButton& button, std::function<void()> onDone);

private:
    void OnTap();

    /// The button's label, once for each state of the button.
    std::vector<platform::Ref<platform::Text>> Labels;
    platform::Ref<StateSwitch> stateSwitch;
    std::function<void()> tap, onDone;
};

/// A card with a text, and buttons beside or below it.
class DeveloperRowView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(const DeveloperRow& row, const std::function<void()>& onDone);
    void SetText(const std::string& text);

private:
    platform::Ref<platform::Text> RowText;
    platform::Ref<platform::Node> Heading, Beside, Line, Lines;
    bool hasButtons = false;
};

/// Shows a page of DeveloperTools. The first page has buttons for all tools.
class DeveloperDialog : public BaseDialog {
public:
    static void Display(std::string page = {});
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnFrame() override;
    std::vector<DeveloperRow> Rows();
    void Render();

    platform::Ref<platform::Text> Title;
    platform::Ref<platform::Node> List;
    std::vector<platform::Ref<DeveloperRowView>> rowViews;
    std::vector<std::vector<std::string>> shownButtons; // labels of the buttons that are shown, for each row
    platform::Seconds timeUntilUpdate{};
    bool showsRareButtons = false;
};

} // namespace client
