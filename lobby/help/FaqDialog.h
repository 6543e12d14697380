#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The help pages: lists that lead to further lists or to texts. The pages are defined by content records.
class FaqDialog : public BaseDialog {
public:
    /// Pass this to Display to open the first list itself instead of one of its entries.
    static constexpr int RootPage = -1;
    static void Display(int index);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void ShowItem(const game::FaqItem& item, bool isReturning);
    void SetupList(const google::protobuf::RepeatedPtrField<game::FaqItem>& items);
    void SetupTextPage(const game::FaqItemText& page);

    void OnListItemClicked(int index);
    void Back();
    void OnActionButtonClicked();
    void OnAnsweredHelpful(bool answeredYes);

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> backLabel, textLabel, buttonLabel;
    platform::Ref<platform::Node> buttonObject, listItemTemplate, helpfulContainer, helpfulAnsweredContainer;
    std::vector<const game::FaqItem*> itemStack; // the entries that lead from the first list to the current page
    std::vector<platform::Ref<platform::Node>> listItemInstances;
};

} // namespace client
