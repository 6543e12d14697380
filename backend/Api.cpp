#include "backend/Api.h"

#include <unicode/unistr.h>

namespace backend {

namespace {

constexpr std::uintmax_t outboxLimit = 16 << 20;
Int testClockOffset = 0; // seconds, in tests only

std::filesystem::path DatabaseFileIn(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    return folder / "service.db";
}

} // namespace

ServiceContext::ServiceContext(Settings settings)
    : settings(std::move(settings)), data(DatabaseFileIn(this->settings.folder)),
      signer(EnsureSetting(signingKey, [] { return RandomBytes(32); })) {
    AdoptRules();
    downTime = data.Find<Int>("SELECT value FROM setting WHERE name = 'away'").value_or(0);
}

Int ServiceContext::DeviceNow() {
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(sinceEpoch).count() + testClockOffset;
}

bool DailyQuotas::Take(std::string_view clientAddress, Int amount, Int limit) {
    if (clientAddress.empty()) return true; // unknown addresses have no limit, since they would all share one quota
    if (const Int now = ServiceContext::DeviceNow() / day; std::exchange(today, now) != now) usedByAddress.clear();
    Int& used = usedByAddress[std::string(clientAddress)];
    if (used + amount > limit) return false;
    used += amount;
    return true;
}

void ServiceContext::SetTestDate(Int now) { testClockOffset += now - DeviceNow(); }

std::string ServiceContext::EnsureSetting(std::string_view name, const std::function<std::string()>& createValue) {
    if (auto existing = data.Find<std::string>("SELECT value FROM setting WHERE name = ?", name)) return *existing;
    std::string value = createValue();
    data.Run("INSERT INTO setting (name, value) VALUES (?, ?)", name, value);
    return value;
}

std::string ServiceContext::ServiceUrl(std::string_view protocol) const {
    return fmt::format("{}{}://{}", protocol, settings.publicName.empty() ? "" : "s", address);
}

bool ServiceContext::TakeStorageQuota(std::string_view clientAddress, Int bytes, bool isSave) {
    // A service without a public name has only local players, who need no quota.
    const bool isPublic = !settings.publicName.empty();
    return !isPublic || bytes <= 0 ||
           storageQuotas.Take(clientAddress, bytes, isSave ? dailyBytesPerAddress : 2 * dailyBytesPerAddress);
}

void ServiceContext::SendNotifications() {
    if (deliverNotification)
        for (const Notification& notification : notifications) deliverNotification(notification);
    if (!mails.empty() && !settings.outbox.empty()) {
        std::error_code error;
        const auto size = std::filesystem::file_size(settings.outbox, error);
        // Players can cause thousands of push notifications. A full outbox drops those, but still takes password mails.
        const bool isFull = !error && size > outboxLimit;
        if (isFull && size > 2 * outboxLimit)
            std::filesystem::rename(settings.outbox, settings.outbox.string() + ".old", error);
        std::ofstream file(settings.outbox, std::ios::app);
        for (const json::object& mail : mails)
            if (!isFull || TextOf(mail, "Kind") != "Push") file << json::serialize(mail) << "\n";
        if (!file.flush()) spdlog::error("{} mails could not be sent", mails.size());
    }
    DropNotifications();
}

void ServiceContext::DropNotifications() {
    notifications.clear();
    mails.clear();
}

std::string ToJson(const json::value& value) {
    std::string text = json::serialize(value);
    if (std::ranges::all_of(text, [](char c) { return (c & 0x80) == 0; })) return text;
    std::string validUtf8;
    return icu::UnicodeString::fromUTF8(text).toUTF8String(validUtf8);
}

/// Whether an object in this JSON text has more than `maxList` members. Such a text is not parsed, because an attacker
/// could choose names whose hashes collide, which would keep the parser busy for seconds.
static bool HasLargeObject(std::string_view text) {
    constexpr std::size_t minMemberSize = 4; // the size of "":0
    if (text.size() <= minMemberSize * maxList || std::ranges::count(text, ':') <= std::ptrdiff_t(maxList))
        return false;
    std::vector<std::size_t> memberCounts{0};
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '"')
            while (++i < text.size() && text[i] != '"') i += text[i] == '\\';
        else if (text[i] == '{' || text[i] == '[')
            memberCounts.push_back(0);
        else if ((text[i] == '}' || text[i] == ']') && memberCounts.size() > 1)
            memberCounts.pop_back();
        else if (text[i] == ':' && ++memberCounts.back() > maxList)
            return true;
    }
    return false;
}

json::value ParseUntrustedJson(std::string_view text, json::storage_ptr memory) {
    constexpr std::size_t maxValues = 100'000; // a parsed value takes much more memory than its text
    const bool hasTooManyValues = text.size() > maxValues && std::ranges::count(text, ',') > std::ptrdiff_t(maxValues);
    if (hasTooManyValues || HasLargeObject(text)) return {};
    json::error_code parseError;
    json::value value = json::parse(json::string_view(text.data(), text.size()), parseError, std::move(memory));
    if (parseError) return {};
    return value; // a separate statement, since the operator ?: would copy the value
}

json::value ParseStoredJson(Database& data, std::string_view text) {
    json::error_code parseError;
    json::value value = json::parse(json::string_view(text.data(), text.size()), parseError);
    if (parseError) data.ReportDamage("a text of the service is damaged");
    return value;
}

std::string TextOf(const json::object& object, std::string_view name, std::size_t limit) {
    const json::value* value = object.if_contains(name);
    if (!value || !value->is_string()) return {};
    std::string text(value->get_string());
    if (text.size() <= limit) return text;
    // Half a UTF-8 character at the end would make all JSON around it unreadable.
    while (limit > 0 && (text[limit] & 0xC0) == 0x80) --limit;
    text.resize(limit);
    return text;
}

Int NumberOf(const json::object& object, std::string_view name) {
    const json::value* value = object.if_contains(name);
    json::error_code conversionError;
    const Int number = value ? value->to_number<Int>(conversionError) : 0;
    return conversionError ? 0 : number;
}

Int ClampedNumberOf(const json::object& sent, std::string_view name) {
    return std::clamp(NumberOf(sent, name), -maxNumber, maxNumber);
}

Int DelayOf(const json::object& object, std::string_view name) {
    return std::clamp(NumberOf(object, name), Int(0), Int(30 * 24 * 60 * 60));
}

bool FlagOf(const json::object& object, std::string_view name) {
    const json::value* value = object.if_contains(name);
    return value && value->is_bool() && value->get_bool();
}

std::string Call::Text(std::string_view name, std::size_t limit) const { return TextOf(body, name, limit); }

Int Call::Number(std::string_view name) const { return ClampedNumberOf(body, name); }

bool Call::Flag(std::string_view name) const { return FlagOf(body, name); }

std::vector<Id> Call::Numbers(std::string_view name) const {
    std::vector<Id> numbers;
    const json::value* list = body.if_contains(name);
    if (!list || !list->is_array()) return numbers;
    for (const json::value& entry : list->get_array() | std::views::take(maxList))
        if (json::error_code conversionError; const Id number = entry.to_number<Id>(conversionError))
            numbers.push_back(number);
    return numbers;
}

const json::object& Call::Object(std::string_view name) const {
    static const json::object none;
    const json::value* value = body.if_contains(name);
    return value && value->is_object() ? value->get_object() : none;
}

} // namespace backend
