#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The help pages: lists that lead to lists and to texts, and back again. All of it is content.
class FaqDialog : public BaseDialog {
public:
    /// From the settings, which come back afterwards; or straight to one of the first entries, from 0 on.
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
    std::vector<const game::FaqItem*> itemStack; // the way to what is shown
    std::vector<platform::Ref<platform::Node>> listItemInstances;
};

} // namespace client
