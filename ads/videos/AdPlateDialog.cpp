#include "ads/videos/AdPlateDialog.h"

#include "ads/videos/RewardedVideo.h"
#include "platform/devices/Devices.h"
#include "ui/loading/LoadingScreen.h"

namespace client {

using platform::DeviceAnswer;
using platform::Task;
namespace json = platform::json;

void AdPlateDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&AdPlateDialog::OnFinishClicked, &AdPlateDialog::OnPictureClicked>();
}

Task<AdViewing> AdPlateDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<AdViewing>>();
    parameters->AssetName = "UI/Dialogs/AdPlateDialog";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void ShowAdPlates() {
    platform::Devices::Get().desk.Serve("AdNetwork.Show", [](json::object) -> Task<DeviceAnswer<json::value>> {
        LoadingScreen::SetVisible(false);
        const AdViewing seen = co_await AdPlateDialog::Display();
        LoadingScreen::SetVisible(true);
        co_return json::value(json::object{{"finishes", seen.Finishes}, {"clicks", seen.Clicks}});
    });
}

} // namespace client
