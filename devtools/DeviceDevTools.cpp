// What developers want to know of the device and the build, and to change there: the clock, texts, sounds, the log.
#include "analytics/consent/ComplianceManager.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/logging/BugSnagManager.h"
#include "app/logging/LogSpooler.h"
#include "app/net/ServiceClient.h"
#include "app/PlayerPreferencesManager.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "content/ManifestManager.h"
#include "devtools/DeveloperTools.h"
#include "platform/core/Dates.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Markup.h"
#include "services/reporting/AdjustManager.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "state/PlayerLifecycle.h"
#include "ui/dialogs/FullScreenKeyboardDialog.h"
#include "ui/Loc.h"
#include "ui/localization/CharacterSets.h"

namespace client {
namespace {

using namespace std::chrono_literals;
using Place = DeveloperTools::Place;

std::string VersionText(const std::optional<game::ApplicationVersion>& version) {
    return version ? game::ToVersionString(*version) : "unknown";
}

std::vector<DeveloperRow> Facts() {
    const auto facts = platform::Devices::Get().host.Facts();
    const auto& environment = *Environment::Current;
    const auto& adjust = ServiceLocator::Adjust;
    const std::pair<const char*, std::string> lines[] = {
        {"Player", std::to_string(GameState::Player->record.id())},
        {"Minutes played today",
         std::to_string(
             std::chrono::floor<std::chrono::minutes>(game::PlaytimeToday(GameState::Player->record)).count())},
        {"System Language", facts.locale},
        {"Screen", fmt::format("{}x{}", facts.screenWidth, facts.screenHeight)},
        {"Environment", std::string(GameConstants::EnvName)},
        {"Platform", environment.Platform},
        {"Adjust ID", adjust ? adjust->AdId() : "none"},
        {"Incentivized", adjust && adjust->IsIncentivized() ? "True" : "False"},
        {"Ad ID", environment.AdvertisingId()},
        {"Application Version", VersionText(environment.AppVersion)},
        {"Manifest Version", ServiceLocator::Manifest->LoadedVersionString()},
        {"BL Version", environment.BirchloftVersion},
        {"Memory", std::to_string(facts.memoryMB)},
        {"Android Version", std::to_string(Environment::AndroidVersion())},
        {"Service", ApiHost().empty() ? "none" : ApiHost()},
    };
    std::vector<DeveloperRow> rows;
    for (const auto& [name, value] : lines) rows.push_back({fmt::format("{}: {}", name, value), {}});
    return rows;
}

// --- The game's clock

std::string Clock(const char* title, Time time) { return fmt::format("{}: {}", title, platform::ToIsoText(time)); }

std::vector<DeveloperRow> TimeOverride() {
    const auto clock = ServiceLocator::Time;
    const auto now = platform::UtcClock::now();
    std::vector<DeveloperRow> rows{
        {Clock("Game time local", clock->LocalTime()), {}},
        {Clock("Game time UTC", clock->GameTime()), {}},
        {Clock("Real time UTC", now), {}},
        {fmt::format("Time offset: {} s", std::chrono::floor<std::chrono::seconds>(clock->TimeOffset()).count()), {}}};
    const struct {
        const char* name;
        std::chrono::seconds unit;
        int more;
    } units[] = {{"day", 24h, 30}, {"hour", 1h, 6}, {"minute", 1min, 15}, {"second", 1s, 15}};
    for (const auto& unit : units) {
        DeveloperRow row{unit.name, {}};
        for (const int steps : {-unit.more, -1, 1, unit.more})
            row.buttons.push_back({fmt::format("{:+}", steps), [clock, by = unit.unit * steps] {
                                       clock->SetTimeOffset(clock->TimeOffset() + by);
                                   }});
        rows.push_back(std::move(row));
    }
    rows.push_back({"", {{"Reset", [clock] { clock->ResetTimeOffset(); }}}});
    return rows;
}

// --- The log

constexpr std::string_view levelNames[] = {"On", "Trace", "Debug", "Info", "Warn", "Error", "Fatal", "Off"};
constexpr size_t shownLines = 200;

std::string& UploadNews() {
    static std::string news;
    return news;
}

platform::Task<void> UploadLog() {
    UploadNews() = "Uploading...";
    const auto id =
        fmt::format("{:%m_%d_%Y_%H_%M_%S}", std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now()));
    if (!co_await LogSpooler::LoadStorageLink(id))
        UploadNews() = "Failed to load storage link";
    else if (!co_await LogSpooler::UploadLogs())
        UploadNews() = "Failed uploading logs";
    else
        UploadNews() = fmt::format("{}/{}/Logs-{}.txt", GameConstants::AppId, GameState::Player->record.id(), id);
}

std::vector<DeveloperRow> Logs() {
    const int level = int(LogSpooler::MaxLogLevel());
    DeveloperRow levels{fmt::format("Kept from {} on", levelNames[level]), {}};
    for (int i = 0; i < int(std::size(levelNames)); ++i)
        levels.buttons.push_back({std::string(levelNames[i]), [i] {
                                      if (i == int(LogSpooler::MaxLogLevel())) return;
                                      LogSpooler::ClearLogs();
                                      LogSpooler::SetMaxLogLevel(LogLevel(i));
                                  }});
    std::vector<DeveloperRow> rows{
        std::move(levels),
        {UploadNews(),
         {{"Upload", [] { WrapErrors(UploadLog()); }}, {"Clear", [] { LogSpooler::ClearLogs(); }, true}}}};
    const auto lines = LogSpooler::GrabLogs();
    std::string text;
    for (const auto& line : lines | std::views::drop(lines.size() - std::min(lines.size(), shownLines)))
        text += platform::Markup::Escape(line) + "\n";
    rows.push_back({std::move(text), {}});
    return rows;
}

std::vector<DeveloperRow> StartTimes() { return {{platform::Markup::Escape(GameState::LoadDebugBuffer), {}}}; }

// --- Texts and sounds

std::vector<DeveloperRow> Locale() {
    const auto facts = platform::Devices::Get().host.Facts();
    return {{fmt::format("lang: {}\nregion: {}\ncurrency code: {}\ncurrency symbol: {}", facts.Language(),
                         facts.Region(), facts.CurrencyCode(), facts.CurrencySymbol()),
             {}},
            {"all currencies: " + GetCurrencyCharacterString(), {}},
            {"all clue chars: " + GetClueCharacterString(), {}},
            {"Locale Pref: " + ServiceLocator::Preferences->Locale(), {}},
            {fmt::format("Translated texts are masked: {}", Loc::DebugLoc()),
             {{"Switch", [] { Loc::SetDebugLoc(!Loc::DebugLoc()); }}}}};
}

std::vector<DeveloperRow> Sounds() {
    std::vector<DeveloperRow> rows{{fmt::format("Is Device Muted: {}", ServiceLocator::Sound->IsDeviceMuted()), {}}};
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(platform::AssetsFolder() / "Sounds"))
        if (file.is_regular_file()) names.push_back(file.path().stem().string());
    std::ranges::sort(names);
    for (size_t i = 0; i < names.size(); i += 3) {
        DeveloperRow row;
        for (const auto& name : names | std::views::drop(i) | std::views::take(3))
            row.buttons.push_back({name, [name] { PlayClip(name); }});
        rows.push_back(std::move(row));
    }
    return rows;
}

// --- Services

platform::Task<void> ChangeService() {
    const auto entry = co_await FullScreenKeyboardDialog::Display(ApiHost());
    if (!entry.DidSubmit) co_return;
    SetApiHost(entry.TextEntry);
    RestartGame();
}

constexpr const char* gdprApplies = "IABTCF_gdprApplies"; // ad services read it there

void SetGdprApplies(bool applies) {
    auto& shared = platform::Devices::Get().store.sharedPreferences;
    shared.SetInt(gdprApplies, applies);
    shared.SetInt("IABTCF_CmpSdkID", 300);
    shared.Save();
}

/// As if the player had never been asked.
platform::Task<void> AskForConsentAgain() {
    auto& gate = platform::Devices::Get().consent;
    gate.Reset();
    if (co_await gate.UpdateInformation({}, true)) co_await gate.ShowFormIfRequired();
}

std::vector<DeveloperRow> Consent() {
    const auto& consent = ServiceLocator::Compliance;
    if (!consent) return {{"This build asks for no consent.", {}}};
    constexpr std::string_view answers[] = {"unknown", "given", "refused"};
    return {{fmt::format("Consent: {}", answers[int(consent->MayReport())]), {}},
            {"May ads be asked for: " + consent->CanRequestAdsImmediateString(), {}},
            {fmt::format("gdprApplies: {}", platform::Devices::Get().store.sharedPreferences.GetInt(gdprApplies, -1)),
             {{"True", [] { SetGdprApplies(true); }}, {"False", [] { SetGdprApplies(false); }}}},
            {fmt::format("Test devices count as European: {}",
                         Environment::Current->ComplianceDebugGeographyTestDevicesEnabled()),
             {{"Switch", [] { Environment::Current->ToggleComplianceDebugGeographyTestDevicesEnabledOverride(); }}}},
            {"The player's answer",
             {{"Forget", [] { platform::Devices::Get().consent.Reset(); }},
              {"Ask again", [] { WrapErrors(AskForConsentAgain()); }}}},
            {fmt::format("Settings can be opened: {}", consent->ShouldShowPrivacySettingsButton()),
             {{"Open", [consent] { WrapErrors(consent->OnPrivacySettingsClicked()); }}}}};
}

std::vector<DeveloperRow> PushMessages() {
    const auto push = ServiceLocator::Social ? ServiceLocator::Social->PushNotifs : nullptr;
    if (!push) return {{"There is no service to send any.", {}}};
    return {
        {fmt::format("PN Enabled {}, {} Device Token(s) Registered", push->HasGrantedPerms(),
                     ServiceLocator::Social->Me().PushNotificationTokens.size()),
         {{"Register", [push] { WrapErrors(push->PromptForPermissions()); }},
          {"Send in 5 s", [push] { WrapErrors(push->SendTestNotification("Test Title", "Test Body - 5s", 5)); }},
          {"Send in 20 s", [push] { WrapErrors(push->SendTestNotification("Test Title", "Test Body - 20s", 20)); }}}}};
}

const DeveloperTools tools([](DeveloperTools& tools) {
    tools.pages.emplace("Facts", &Facts);
    tools.Page("Time Override", &TimeOverride, Place::Common);
    tools.Button("Restart App", &RestartGame);
    tools.Page("Test Compliance", &Consent);
    tools.Page("Locale Debug", &Locale);
    tools.Page("Sound Debug", &Sounds);
    tools.Page("Push Notif", &PushMessages);
    tools.Button("Local Services", [] { WrapErrors(ChangeService()); });
    tools.Page("Logs", &Logs, Place::Rare);
    tools.Page("Load Times", &StartTimes, Place::Rare);
    tools.Button("Bugsnag", [] { BugSnagManager().Notify(); }, Place::Rare, true);
});

} // namespace
} // namespace client
