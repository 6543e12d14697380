// Developer tools for the device and the build: information, the clock, texts, sounds, the log and services.
#include "analytics/consent/ComplianceManager.h"
#include "analytics/consent/ConsentData.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/logging/BugSnagManager.h"
#include "app/logging/LogSpooler.h"
#include "app/net/ServiceClient.h"
#include "app/Panic.h"
#include "app/PlayerPreferencesManager.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "content/ManifestManager.h"
#include "devtools/DeveloperDialog.h"
#include "platform/core/Dates.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "platform/draw/Markup.h"
#include "platform/scene/Canvas.h"
#include "services/reporting/AdjustManager.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "state/PlayerLifecycle.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/FullScreenKeyboardDialog.h"
#include "ui/Loc.h"
#include "ui/localization/CharacterSets.h"

namespace client {
namespace {

using namespace std::chrono_literals;
using ButtonGroup = DeveloperTools::ButtonGroup;

std::string VersionText(const std::optional<game::ApplicationVersion>& version) {
    return version ? game::ToVersionString(*version) : "unknown";
}

int MissingMatches() {
    const auto& social = ServiceLocator::Social;
    return social && social->Matches ? social->Matches->MissingMatches() : 0;
}

/// Returns the device's token for push notifications; "none" if there is none.
std::string MessageToken() {
    const auto& social = ServiceLocator::Social;
    for (const auto& device : social ? social->Me().PushNotificationTokens : std::vector<PushNotificationToken>())
        if (device.IDFA == Environment::DeviceId()) return device.Token;
    return "none";
}

/// Height outside the safe area in layout units, for the camera at the top and the gesture bar at the bottom.
constexpr float unsafeHeight = 132 + 68;

std::vector<DeveloperRow> Facts() {
    const auto facts = platform::Devices::Get().host.Facts();
    const auto& environment = *Environment::Current;
    const auto& adjust = ServiceLocator::Adjust;
    const auto push = ServiceLocator::Social ? ServiceLocator::Social->PushNotifs : nullptr;
    const std::pair<const char*, std::string> lines[] = {
        {"Player", std::to_string(GameState::Player->record.id())},
        {"Minutes played today",
         std::to_string(
             std::chrono::floor<std::chrono::minutes>(game::PlaytimeToday(GameState::Player->record)).count())},
        {"System Language", facts.locale},
        {"Screen",
         fmt::format("{}x{} (Safe {}x{:.0f})", facts.screenWidth, facts.screenHeight, facts.screenWidth,
                     float(facts.screenHeight) - unsafeHeight * float(facts.screenWidth) / platform::designWidth)},
        {"Environment", std::string(GameConstants::EnvName)},
        {"Missing Matches", std::to_string(MissingMatches())},
        {"Platform", environment.Platform},
        {"Adjust ID", adjust ? adjust->AdId() : "none"},
        {"Incentivized", adjust && adjust->IsIncentivized() ? "True" : "False"},
        {"Ad ID", environment.AdvertisingId()},
        {"Application Version", VersionText(environment.AppVersion)},
        {"Manifest Version", ServiceLocator::Manifest->LoadedVersionString()},
        {"BL Version", environment.BirchloftVersion},
        {"Memory", std::to_string(facts.memoryMB)},
        {"PN Enabled", push && push->HasGrantedPerms() ? "True" : "False"},
        {"Android Version", std::to_string(Environment::AndroidVersion())},
        {"Firebase Token", MessageToken()},
        {"Service", ApiHost().empty() ? "none" : ApiHost()},
    };
    std::vector<DeveloperRow> rows;
    for (const auto& [name, value] : lines) rows.push_back({fmt::format("{}: {}", name, value), {}});
    return rows;
}

// --- The game's clock

constexpr std::int64_t maxOffset = std::numeric_limits<int>::max();

std::string FormatClock(const char* title, Time time) {
    return fmt::format("{}: {}", title, platform::ToIsoText(time));
}

std::int64_t OffsetSeconds() {
    return std::chrono::duration_cast<std::chrono::seconds>(ServiceLocator::Time->GetTimeOffset()).count();
}

void SetOffset(std::int64_t seconds) {
    // Clamped, since the offset is stored as an int.
    ServiceLocator::Time->SetTimeOffset(std::chrono::seconds(std::clamp(seconds, -maxOffset, maxOffset)));
}

/// Formats an offset, as in "-1.05:07:09" for days, hours, minutes and seconds.
std::string OffsetText(std::int64_t seconds) {
    const std::int64_t absoluteSeconds = std::abs(seconds), days = absoluteSeconds / 86'400;
    return fmt::format("{}{}{:02}:{:02}:{:02}", seconds < 0 ? "-" : "", days ? fmt::format("{}.", days) : "",
                       absoluteSeconds / 3600 % 24, absoluteSeconds / 60 % 60, absoluteSeconds % 60);
}

std::vector<DeveloperRow> TimeOverride() {
    const auto clock = ServiceLocator::Time;
    const auto now = platform::UtcClock::now();
    const std::int64_t offset = OffsetSeconds();
    std::vector<DeveloperRow> rows{{FormatClock("Game time local", clock->LocalTime()), {}},
                                   {FormatClock("Real time local", ToLocalTime(now)), {}},
                                   {FormatClock("Game time UTC", clock->GameTime()), {}},
                                   {FormatClock("Real time UTC", now), {}},
                                   {"Time offset: " + OffsetText(offset), {}}};
    const struct {
        const char* name;
        std::int64_t seconds;
        int largeStep;
    } units[] = {{"Days", 86'400, 30}, {"Hours", 3600, 6}, {"Minutes", 60, 15}, {"Seconds", 1, 15}};
    for (std::int64_t remainder = offset; const auto& unit : units) {
        const std::int64_t count = remainder / unit.seconds;
        remainder %= unit.seconds;
        DeveloperRow row{fmt::format("{}: {}", unit.name, count), {}};
        for (const int steps : {-unit.largeStep, -1, 1, unit.largeStep})
            row.buttons.push_back(
                {fmt::format("{:+}", steps), [by = unit.seconds * steps] { SetOffset(OffsetSeconds() + by); }});
        row.buttons.push_back({"Set", [otherUnits = offset - count * unit.seconds, unit = unit.seconds] {
                                   WrapErrors(AskNumber([=](int number) { SetOffset(otherUnits + number * unit); }));
                               }});
        rows.push_back(std::move(row));
    }
    rows.push_back({"", {{"Reset", [clock] { clock->ResetTimeOffset(); }}}});
    return rows;
}

// --- The log

constexpr std::string_view levelNames[] = {"On", "Trace", "Debug", "Info", "Warn", "Error", "Fatal", "Off"};
constexpr size_t shownLines = 1000;

/// The log lines that the page shows, as they were last read, and the status of the upload.
struct ShownLog {
    std::vector<std::string> lines;
    std::string uploadStatus;
};
ShownLog& GetShownLog() {
    static ShownLog shown;
    return shown;
}

void ReadLog() { GetShownLog().lines = LogSpooler::GrabLogs(); }

void ClearLog() {
    LogSpooler::ClearLogs();
    GetShownLog().lines.clear();
}

platform::Task<void> UploadLog() {
    GetShownLog().uploadStatus = "Uploading...";
    const auto id =
        fmt::format("{:%m_%d_%Y_%H_%M_%S}", std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now()));
    if (!co_await LogSpooler::LoadStorageLink(id))
        GetShownLog().uploadStatus = "Failed to load storage link";
    else if (!co_await LogSpooler::UploadLogs())
        GetShownLog().uploadStatus = "Failed uploading logs";
    else
        GetShownLog().uploadStatus =
            fmt::format("{}/{}/Logs-{}.txt", GameConstants::AppId, GameState::Player->record.id(), id);
}

std::vector<DeveloperRow> Logs() {
    const int level = int(LogSpooler::MaxLogLevel());
    DeveloperRow levels{fmt::format("Minimum level of the log: {}", levelNames[level]), {}};
    for (int i = 0; i < int(std::size(levelNames)); ++i)
        levels.buttons.push_back({std::string(levelNames[i]), [i] {
                                      if (i == int(LogSpooler::MaxLogLevel())) return;
                                      ClearLog();
                                      LogSpooler::SetMaxLogLevel(LogLevel(i));
                                  }});
    std::vector<DeveloperRow> rows{
        std::move(levels),
        {GetShownLog().uploadStatus,
         {{"Upload", [] { WrapErrors(UploadLog()); }}, {"Read again", &ReadLog}, {"Clear", &ClearLog, true}}}};
    const auto& lines = GetShownLog().lines;
    for (const auto& line : lines | std::views::drop(lines.size() - std::min(lines.size(), shownLines)))
        rows.push_back({platform::Markup::Escape(line), {}});
    return rows;
}

std::vector<DeveloperRow> StartTimes() { return {{platform::Markup::Escape(GameState::LoadDebugBuffer), {}}}; }

// --- Texts and sounds

/// Returns the different characters of the text in groups of ten. Only the first group may be smaller.
std::string GroupCharacters(const std::string& text) {
    std::u32string letters = GetDistinctChars({}, text);
    for (std::size_t i = letters.size(); i > 10;) letters.insert(i -= 10, 1, U' ');
    return platform::Markup::Escape(SetToString(letters));
}

std::vector<DeveloperRow> Locale() {
    const auto facts = platform::Devices::Get().host.Facts();
    const std::string clues = GetClueCharacterString();
    return {{fmt::format("lang: {}\nregion: {}\nID: {}\ncurrency code: {}\ncurrency symbol: {}", facts.Language(),
                         facts.Region(), facts.locale, facts.CurrencyCode(), facts.CurrencySymbol()),
             {}},
            {"all currencies: " + GroupCharacters(GetCurrencyCharacterString()), {}},
            {"all clue chars: " + GroupCharacters(clues), {}},
            {"clue chars not in default chars: " + SetToString(GetDistinctChars(GetDefaultChars(), clues)), {}},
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
    DeveloperRow row{"Tap to hear", {}};
    for (const auto& name : names) row.buttons.push_back({name, [name] { PlayClip(name); }});
    rows.push_back(std::move(row));
    return rows;
}

// --- Services

platform::Task<void> ChangeService() {
    const auto entry = co_await FullScreenKeyboardDialog::Display(ApiHost());
    if (!entry.DidSubmit || entry.TextEntry == ApiHost()) co_return;
    SetApiHost(entry.TextEntry);
    RestartGame();
}

void SetGdprApplies(bool applies) {
    ConsentData::SetIABInt("gdprApplies", applies); // ad networks read this key from the device's preferences
    ConsentData::SetIABInt("CmpSdkID", 300);
}

/// Deletes the player's answer and shows the consent form again.
platform::Task<void> AskForConsentAgain() {
    auto& consentApi = platform::Devices::Get().consent;
    consentApi.Reset();
    if (co_await consentApi.UpdateInformation({}, true)) co_await consentApi.ShowFormIfRequired();
}

/// Returns the details of the player's consent, with the names that the consent platform uses.
std::string ConsentReport(const ComplianceManager& consent) {
    using namespace ConsentData;
    constexpr const char* statuses[] = {"Unknown", "NotRequired", "Required", "Obtained"};
    auto& consentApi = platform::Devices::Get().consent;
    std::string report = fmt::format(
        "CMP Enabled: {}\nCMP SDK ID:{} Ver: {} Policy Ver: {}\nConsent Status: {}\nPrivacy Options Requirement "
        "Status: {}\nCan Request Ads?: {}\nGDPR_APPLIES: {}\nPUBLISHER_COUNTRY_CODE: {}\nPURPOSE_ONE_TREATMENT: "
        "{}\nUSE_NON_STANDARD_TEXTS: {}\n",
        consent.IsExperimentEnabled(), GetIABInt("CmpSdkID"), GetIABInt("CmpSdkVersion"), GetIABInt("PolicyVersion"),
        statuses[int(consentApi.Status())], consentApi.RequiresOptions() ? "Required" : "NotRequired",
        consent.CanRequestAdsImmediateString(), GetIABInt("gdprApplies"), GetIABString("PublisherCC"),
        GetIABInt("PurposeOneTreatment"), GetIABInt("UseNonStandardTexts"));
    for (const char* group : {"Vendor", "Purpose", "Publisher", "PublisherCustomPurposes"}) {
        const ConsentCounts counts = CountConsents(group);
        report += fmt::format("{} consents: {} legit-ints: {}\n", group, counts.consents, counts.legitimateInterests);
    }
    if (const auto additionalConsent = GetAdditionalConsent())
        report += fmt::format("ac version: {}\nac user consented ids count: {}\nac disclosed ids count: {}\n",
                              additionalConsent->version, additionalConsent->consented.size(),
                              additionalConsent->disclosed.size());
    return platform::Markup::Escape(report);
}

std::vector<DeveloperRow> Consent() {
    const auto& consent = ServiceLocator::Compliance;
    if (!consent) return {{"This build does not request consent.", {}}};
    const bool isTestDevice = Environment::Current->ComplianceDebugGeographyTestDevicesEnabled();
    DeveloperRow settings{"Privacy settings, available only where consent is required", {}};
    if (consent->ShouldShowPrivacySettingsButton())
        settings.buttons.push_back({"Open", [consent] { WrapErrors(consent->OnPrivacySettingsClicked()); }});
    return {{ConsentReport(*consent), {}},
            {"GDPR applies", {{"True", [] { SetGdprApplies(true); }}, {"False", [] { SetGdprApplies(false); }}}},
            {"Test devices count as European",
             {{isTestDevice ? "Disable GDPR whitelist" : "Enable GDPR whitelist",
               [] { Environment::Current->ToggleComplianceDebugGeographyTestDevicesEnabledOverride(); }}}},
            {"The player's consent",
             {{"Forget", [] { platform::Devices::Get().consent.Reset(); }},
              {"Ask again", [] { WrapErrors(AskForConsentAgain()); }}}},
            std::move(settings)};
}

/// Returns the result of the latest test of push notifications. The page shows this text.
std::string& PushStatus() {
    static std::string status;
    return status;
}

platform::Task<void> RegisterForPushes() {
    PushStatus() = "Starting Registration...";
    const bool succeeded = co_await ServiceLocator::Social->PushNotifs->PromptForPermissions();
    PushStatus() = fmt::format("Successful? {}", succeeded);
}

platform::Task<void> SendTestPushes() {
    PushStatus().clear();
    for (const int delay : {5, 10, 20}) {
        const bool isSent = co_await ServiceLocator::Social->PushNotifs->SendTestNotification(
            "Test Title", fmt::format("Test Body - {}s", delay), delay);
        PushStatus() += fmt::format("Send Test {}s - {}\n", delay, isSent);
    }
}

std::vector<DeveloperRow> PushMessages() {
    const auto push = ServiceLocator::Social ? ServiceLocator::Social->PushNotifs : nullptr;
    if (!push) return {{"There is no notification service.", {}}};
    const auto tokens = ServiceLocator::Social->Me().PushNotificationTokens.size();
    return {{tokens ? fmt::format("{} Device Token(s) Registered", tokens) : "No Tokens",
             {{"Register", [] { WrapErrors(RegisterForPushes()); }},
              {"Send in 5, 10, 20 s", [] { WrapErrors(SendTestPushes()); }}}},
            {PushStatus(), {}}};
}

const DeveloperTools deviceTools([](DeveloperTools& tools) {
    tools.Facts(&Facts);
    tools.Page("Time Override", &TimeOverride, ButtonGroup::Common);
    tools.Button("Restart App", &RestartGame);
    tools.Page("Test Compliance", &Consent);
    tools.Page("Locale Debug", &Locale);
    tools.Page("Sound Debug", &Sounds);
    tools.Page("Push Notif", &PushMessages);
    tools.Button("Local Services", [] { WrapErrors(ChangeService()); });
    tools.pages.emplace("Logs", &Logs);
    tools.pageScrolledToEnd = "Logs";
    tools.Button(
        "Logs",
        [] {
            ReadLog();
            DeveloperDialog::Display("Logs");
        },
        ButtonGroup::Rare);
    tools.Page("Load Times", &StartTimes, ButtonGroup::Rare);
    tools.Button(
        "Sample Popup", [] { WrapErrors(AlertDialog::Display("Sample Dialog", "Sample Body", "OK")); },
        ButtonGroup::Rare);
    tools.Button(
        "App Settings", [] { platform::Devices::Get().systemServices.OpenUrl("app-settings:"); }, ButtonGroup::Rare);
    tools.Button(
        "Panic", [] { Panic({"debug panic", "debug panic body", "debug panic message", PanicSolution::Restart}); },
        ButtonGroup::Rare, true);
    tools.Button("Bugsnag", [] { ServiceLocator::BugSnag->Notify(); }, ButtonGroup::Rare, true);
});

} // namespace
} // namespace client
