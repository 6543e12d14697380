#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The help pages: lists that lead to further lists and to texts, all from the content.
class FaqDialog : public BaseDialog {
public:
    /// Opens an entry of the first list, by its index. FromSettings opens the list itself, and returns to the settings
    /// when closed.
    static constexpr int FromSettings = -1;
    static void Display(int index);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void ShowItem(const game::FaqItem& item, bool back);
    void SetupList(const google::protobuf::RepeatedPtrField<game::FaqItem>& items);
    void SetupTextPage(const game::FaqItemText& page);

    void OnListItemClicked(int index);
    void Back();
    void OnActionButtonClicked();
    void OnAnsweredHelpful(bool answeredYes);

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> backLabel, textLabel, buttonLabel;
    platform::Ref<platform::Node> buttonObject, listItemTemplate, helpfulContainer, helpfulAnsweredContainer;
    std::vector<const game::FaqItem*> itemStack; // path from the first list to the page that is shown
    std::vector<platform::Ref<platform::Node>> listItemInstances;
};

} // namespace client
