#include "ui/SupportEmail.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/logging/LogSources.h"
#include "app/logging/LogSpooler.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "app/util/TimeFormat.h"
#include "platform/core/Dates.h"
#include "platform/devices/AdNetwork.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/devices/Telemetry.h"
#include "platform/scene/Engine.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "state/Purchases.h"
#include "state/RemoteConfigurationManager.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"
#include "ui/UntrustedText.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client::SupportEmail {

using game::Player;
using platform::Devices;
using platform::Task;

namespace {

std::string AppVersionText() {
    return ToVersionString(Environment::Current->AppVersion.value_or(game::ApplicationVersion()));
}

/// Returns a code for the support team, such as "1.1.PH". P stands for a player who has paid, A for one who has seen
/// many ads, and D for one who installed the game at least a month ago. H stands for a high-value country, L for any
/// other.
std::string PlayerCode(const Player& player) {
    constexpr auto month = std::chrono::days(30);
    std::string code = "1.1.";
    if (player.lifetime_spend_cents() > 0 || player.lifetime_spend_subscription_cents() > 0)
        code += 'P';
    else if (player.player_history().forced_interstitials_seen() > 100)
        code += 'A';
    else if (GameTime::Now() - game::ToTime(player.install_date()) >= month)
        code += 'D';
    if (GameState::GeoIp) {
        constexpr std::string_view highValueCountries[] = {"US", "UK", "GB", "CA", "FR", "DE"};
        code += std::ranges::count(highValueCountries, GameState::GeoIp->country_iso()) ? 'H' : 'L';
    }
    return code;
}

std::string DescribeScreen() {
    const auto size = platform::Engine::IsRunning() ? platform::Engine::Get().ScreenSize() : platform::Vec2();
    auto& devices = Devices::Get();
    const auto facts = devices.host.Facts();
    const char* bannerText = ServiceLocator::UI && ServiceLocator::UI->MainAdBarVisible() ? "True" : "False";
    return fmt::format("{}x{},{},{},{}", size.x, size.y, facts.dpi, devices.ads.BannerHeightInPixels(facts),
                       bannerText);
}

} // namespace

Task<platform::MailMessage> PrepareMailMessage(std::string emailSubject) {
    auto& devices = Devices::Get();
    const auto installSource = co_await devices.telemetry.GetInstallSource();
    const auto token = co_await devices.messages.GetToken();

    const Player& player = *GameState::Player;
    const auto facts = devices.host.Facts();
    const auto& logSources = LogSources::Get();
    const std::string screenName = logSources.screenName ? logSources.screenName() : "";
    const platform::Time now = platform::UtcClock::now(), localNow = ToLocalTime(now);

    std::string body;
    for (int i = 0; i < 9; ++i) body += "<br/>"; // empty lines for the player's message
    body += "------- My Info -------<br/>";
    const auto addLine = [&](std::string_view name, const std::string& value) {
        body += fmt::format("{}: {}<br/>", name, EscapeHtml(value));
    };
    addLine("Player Id", std::to_string(player.id()));
    if (!screenName.empty()) addLine("Screen Name", screenName);
    addLine("App Version", AppVersionText());
    addLine("Player Since", FormatShortDate(game::ToTime(player.install_date())));
    addLine("Sent On", FormatShortDate(GameTime::Now()));
    addLine("Platform", Environment::Current->Platform);
    addLine("Device", facts.model);
    addLine("Country", GameState::GeoIp ? GameState::GeoIp->country() : "");
    addLine("OS", facts.system + ' ' + game::GetRevCode(player));
    addLine("TPT", FormatTime(std::chrono::seconds(player.session_seconds()), 2));
    addLine("TAS", std::to_string(player.player_history().forced_interstitials_seen()));
    addLine("INR", installSource ? Reverse(boost::to_lower_copy(installSource->network)) : "");
    // "Registered" means that an advertiser paid the player for installing the game.
    addLine("Registered", game::FeatureHooks::IsInstallIncentivized() ? "True" : "False");
    addLine("Logs", fmt::format("{}/{}/Logs-{}.txt", GameConstants::AppId, player.id(), LogSpooler::TodaysBlobId()));
    addLine("Signature", devices.host.DeviceId());
    addLine("Firebase Token", token.value_or(""));
    addLine("Screen", DescribeScreen());
    addLine("Sent On", FormatShortDate(localNow) + ' ' + FormatShortTime(localNow));
    if (!GameConstants::IsReleaseBuild && ServiceLocator::RemoteConfiguration)
        body += "Firebase Config<br/>" + EscapeHtml(ServiceLocator::RemoteConfiguration->ConfigurationState());

    if (emailSubject.empty())
        emailSubject = fmt::format("{} Support Request (Version: {}, Build: {})", GameConstants::AppDisplayName,
                                   AppVersionText(), PlayerCode(player));
    co_return platform::MailMessage{std::move(emailSubject), std::move(body), true,
                                    std::string(GameConstants::SupportEmail)};
}

Task<bool> Prompt(std::string emailSubject) {
    const auto mail = co_await PrepareMailMessage(std::move(emailSubject));
    Devices::Get().systemServices.ComposeMail(mail, Loc::alize("support_chooser"));
    WrapErrors(LogSpooler::UploadLogs());
    co_return true;
}

} // namespace client::SupportEmail
