// Creates the global services in ServiceLocator. Shuts down ads and sounds before the game restarts or ends.
#include "ads/videos/AdMediationManager.h"
#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "app/AssetManager.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ImageCache.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/ViewEventBus.h"
#include "content/EntityTemplateManager.h"
#include "game/boot/LocalIdentity.h"
#include "game/MainGame.h"
#include "lobby/rate_app/RateAppManager.h"
#include "lobby/rate_app/RateAppSoftPromptDialog.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "services/reporting/AdjustManager.h"
#include "services/reporting/PlayerProperties.h"
#include "services/social/GameProfileManager.h"
#include "simulation/LocalSimulationManager.h"
#include "ui/localization/FontManager.h"
#include "ui/localization/LocalizationManager.h"
#include "ui/SceneBindings.h"
#include "ui/UIManager.h"

namespace client {

void ServiceLocator::Bootstrap(std::shared_ptr<const game::CommandTable> commands) {
    RateApp = std::make_shared<RateAppManager>(&RateAppSoftPromptDialog::Display);
    ViewEvents = std::make_shared<ViewEventBus>();
    UI = std::make_shared<UIManager>();
    UI->Init(*MainGame::Instance->node->GetUpwards<SceneBindings>());
    GameProfileManager = std::make_shared<client::GameProfileManager>();
    AssetManager = std::make_shared<client::AssetManager>();
    Preferences = std::make_shared<PlayerPreferencesManager>();
    Sound = std::make_shared<SoundManager>();
    Sound->Init();
    Requests = std::make_shared<HttpRequestManager>();
    ImageCache = std::make_shared<client::ImageCache>();
    Time = std::make_shared<TimeManager>();
    LocalizationManager = std::make_shared<client::LocalizationManager>();
    Fonts = std::make_shared<FontManager>();
    Compliance = std::make_shared<ComplianceManager>();
    Analytics = std::make_shared<AnalyticsManager>();
    Analytics->AddStandardProviders();
    Analytics->describePlayer = [](const auto& set) {
        DescribePlayerForAnalytics(set);
        AddRewardedPlayProperties(set);
    };
    Adjust = std::make_shared<AdjustManager>();
    WrapErrors(Adjust->Init());
    GlobalEntityTemplateManager = std::make_shared<EntityTemplateManager>();

    SimulationManager =
        std::make_shared<LocalSimulationManager>(std::move(commands), GlobalEntityTemplateManager, GetSaveSettings());
}

void ServiceLocator::TearDown() {
    if (Ads) Ads->TearDown();
    Ads.reset();
    if (Sound) Sound->TearDown();
}

} // namespace client
