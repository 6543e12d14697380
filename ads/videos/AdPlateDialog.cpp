#include "ads/videos/AdPlateDialog.h"

#include "ads/videos/RewardedVideo.h"
#include "platform/devices/AdNetwork.h"
#include "platform/devices/Devices.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"

namespace client {

using platform::DeviceResult;
using platform::Task;
namespace json = platform::json;

void AdPlateDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&AdPlateDialog::body, &AdPlateDialog::finishText, &AdPlateDialog::OnFinishClicked,
           &AdPlateDialog::OnPictureClicked>();
}

Task<AdInteraction> AdPlateDialog::Display(bool isForReward) {
    auto parameters = std::make_shared<AdPlateParams>();
    parameters->isForReward = isForReward;
    parameters->AssetName = "UI/Dialogs/AdPlateDialog";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void AdPlateDialog::Show() {
    if (ParametersAs<AdPlateParams>().isForReward) return;
    body->SetText(Loc::alize(game::General, "ad_plate_break"));
    finishText->SetText(Loc::alize(game::General, "keep_playing"));
}

void SimulateAds() {
    auto& bridge = platform::Devices::Get().bridge;
    bridge.Serve("AdNetwork.LoadNative", [](json::object) -> Task<DeviceResult<json::value>> {
        co_return json::value_from(platform::NativeAd{.headline = Loc::alize("ad_plate_title"),
                                                      .body = Loc::alize("ad_plate_native"),
                                                      .callToAction = Loc::alize("ad_plate_native_go")});
    });
    bridge.Serve("AdNetwork.Show", [](json::object ad) -> Task<DeviceResult<json::value>> {
        LoadingScreen::SetVisible(false);
        const AdInteraction interaction = co_await AdPlateDialog::Display(ad.at("format") == "Rewarded");
        LoadingScreen::SetVisible(true);
        co_return json::value(json::object{{"finishes", interaction.Finishes}, {"clicks", interaction.Clicks}});
    });
}

} // namespace client
