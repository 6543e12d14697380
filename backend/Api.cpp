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
    const auto machine = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(machine).count() + testClockOffset;
}

bool DailyQuotas::Take(std::string_view clientAddress, Int amount, Int limit) {
    if (clientAddress.empty()) return true; // unknown address: all players would share one quota
    if (const Int now = ServiceContext::DeviceNow() / day; std::exchange(today, now) != now) taken.clear();
    Int& sum = taken[std::string(clientAddress)];
    if (sum + amount > limit) return false;
    sum += amount;
    return true;
}

void ServiceContext::SetTestDate(Int now) { testClockOffset += now - DeviceNow(); }

std::string ServiceContext::EnsureSetting(std::string_view name, const std::function<std::string()>& make) {
    if (auto known = data.Find<std::string>("SELECT value FROM setting WHERE name = ?", name)) return *known;
    std::string value = make();
    data.Run("INSERT INTO setting (name, value) VALUES (?, ?)", name, value);
    return value;
}

std::string ServiceContext::ServiceUrl(std::string_view protocol) const {
    return fmt::format("{}{}://{}", protocol, settings.publicName.empty() ? "" : "s", address);
}

bool ServiceContext::TakeStorageQuota(std::string_view clientAddress, Int bytes, bool isSave) {
    const bool isPublic = !settings.publicName.empty(); // otherwise all players are local
    return !isPublic || bytes <= 0 ||
           newBytes.Take(clientAddress, bytes, isSave ? dailyBytesPerAddress : 2 * dailyBytesPerAddress);
}

void ServiceContext::SendNotifications() {
    if (deliverNotification)
        for (const Notification& notification : notifications) deliverNotification(notification);
    if (!mails.empty() && !settings.outbox.empty()) {
        std::error_code isNew;
        const auto size = std::filesystem::file_size(settings.outbox, isNew);
        // Players can cause thousands of push notifications. A full outbox drops those, but still takes password mails.
        const bool isFull = !isNew && size > outboxLimit;
        if (isFull && size > 2 * outboxLimit)
            std::filesystem::rename(settings.outbox, settings.outbox.string() + ".old", isNew);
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
    std::string readable;
    return icu::UnicodeString::fromUTF8(text).toUTF8String(readable);
}

/// Whether an object has more than 1000 members. Crafted names of so many members collide in the parser's hash table,
/// which takes seconds.
static bool HasLargeObject(std::string_view text) {
    constexpr std::size_t shortestMember = 4; // the size of "":0
    if (text.size() <= shortestMember * maxList || std::ranges::count(text, ':') <= std::ptrdiff_t(maxList))
        return false;
    std::vector<std::size_t> members{0};
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '"')
            while (++i < text.size() && text[i] != '"') i += text[i] == '\\';
        else if (text[i] == '{' || text[i] == '[')
            members.push_back(0);
        else if ((text[i] == '}' || text[i] == ']') && members.size() > 1)
            members.pop_back();
        else if (text[i] == ':' && ++members.back() > maxList)
            return true;
    }
    return false;
}

json::value ParseUntrustedJson(std::string_view text, json::storage_ptr memory) {
    constexpr std::size_t maxValues = 100'000; // a parsed value takes much more memory than its text
    const bool hasMany = text.size() > maxValues && std::ranges::count(text, ',') > std::ptrdiff_t(maxValues);
    if (hasMany || HasLargeObject(text)) return {};
    json::error_code broken;
    json::value value = json::parse(json::string_view(text.data(), text.size()), broken, std::move(memory));
    if (broken) return {};
    return value; // a conditional expression would copy it
}

json::value ParseStoredJson(Database& data, std::string_view text) {
    json::error_code broken;
    json::value value = json::parse(json::string_view(text.data(), text.size()), broken);
    if (broken) data.ReportDamage("a text of the service is damaged");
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
    json::error_code isNone;
    const Int number = value ? value->to_number<Int>(isNone) : 0;
    return isNone ? 0 : number;
}

Int SentNumber(const json::object& sent, std::string_view name) {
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

Int Call::Number(std::string_view name) const { return SentNumber(body, name); }

bool Call::Flag(std::string_view name) const { return FlagOf(body, name); }

std::vector<Id> Call::Numbers(std::string_view name) const {
    std::vector<Id> numbers;
    const json::value* list = body.if_contains(name);
    if (!list || !list->is_array()) return numbers;
    for (const json::value& entry : list->get_array() | std::views::take(maxList))
        if (json::error_code isNone; const Id number = entry.to_number<Id>(isNone)) numbers.push_back(number);
    return numbers;
}

const json::object& Call::Object(std::string_view name) const {
    static const json::object none;
    const json::value* value = body.if_contains(name);
    return value && value->is_object() ? value->get_object() : none;
}

} // namespace backend
