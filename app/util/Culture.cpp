#include "app/util/Culture.h"

#include "app/util/FormatLanguage.h"
#include "app/util/Unicode.h"
#include "platform/core/Dates.h"

#include <unicode/brkiter.h>
#include <unicode/datefmt.h>
#include <unicode/decimfmt.h>
#include <unicode/numfmt.h>

namespace client {

namespace {

std::string gameLanguage; // such as "ru"; empty for the device's language

/// Returns a locale with the language of the game and the region of the device.
icu::Locale GameLocale() {
    const icu::Locale& locale = icu::Locale::getDefault();
    if (!gameLanguage.empty() && gameLanguage != locale.getLanguage())
        return {gameLanguage.c_str(), locale.getCountry()};
    // Without a language setting the system reports "POSIX", which does not separate thousands.
    return std::string_view(locale.getVariant()) == "POSIX" ? icu::Locale::getUS() : locale;
}

/// Returns the format for whole numbers in the game's language. The format is cached until the language changes.
const icu::NumberFormat& IntegerFormat() {
    static icu::Locale formatLocale;
    static std::unique_ptr<icu::NumberFormat> format;
    if (const icu::Locale locale = GameLocale(); !format || locale != formatLocale) {
        UErrorCode status = U_ZERO_ERROR;
        format.reset(icu::NumberFormat::createInstance(locale, status));
        if (U_FAILURE(status)) throw std::runtime_error("ICU has no number format for this language");
        format->setMaximumFractionDigits(0);
        formatLocale = locale;
    }
    return *format;
}

/// Selects the Gregorian calendar, since some regions default to another.
icu::Locale WithGregorianCalendar(icu::Locale locale) {
    UErrorCode status = U_ZERO_ERROR;
    locale.setKeywordValue("calendar", "gregorian", status);
    return locale;
}

std::string ToUtf8(const icu::UnicodeString& text) {
    std::string result;
    text.toUTF8String(result);
    return result;
}

} // namespace

void SetFormatLanguage(const std::string& code) {
    UErrorCode status = U_ZERO_ERROR;
    gameLanguage = icu::Locale::forLanguageTag(code, status).getLanguage();
}

std::string FormatNumber(std::int64_t number) {
    icu::UnicodeString text;
    return ToUtf8(IntegerFormat().format(number, text));
}

std::string FormatPlainNumber(double number) {
    std::string text = fmt::format("{:.15g}", number);
    const auto point = text.find('.');
    if (point == std::string::npos) return text;
    UErrorCode status = U_ZERO_ERROR;
    const icu::DecimalFormatSymbols symbols(GameLocale(), status);
    return text.replace(point, 1, ToUtf8(symbols.getSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol)));
}

namespace {
/// Formats a time in the region's order and punctuation. `skeleton` names the parts to show, such as "yMd" for a date.
std::string FormatParts(platform::Time time, const char* skeleton, const icu::Locale& locale = GameLocale()) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::DateFormat> format(
        icu::DateFormat::createInstanceForSkeleton(skeleton, WithGregorianCalendar(locale), status));
    if (U_FAILURE(status)) throw std::runtime_error("ICU has no date format for this language");
    format->setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString text;
    return ToUtf8(format->format(platform::ToUnixTime(time) * 1000, text));
}
} // namespace

std::string FormatFactor(double factor) { return "×" + FormatPlainNumber(std::round(factor * 100) / 100); }

std::string FormatShortDate(platform::Time date) { return FormatParts(date, "yMd"); }
std::string FormatShortTime(platform::Time time) { return FormatParts(time, "jm"); }
std::string FormatLongTime(platform::Time time) { return FormatParts(time, "jms"); }

std::string FormatMonthAndDay(platform::Time date, const std::string& language) {
    UErrorCode status = U_ZERO_ERROR;
    return FormatParts(date, "MMMMd", icu::Locale::forLanguageTag(language, status));
}
std::string FormatMonthName(platform::Time date, const std::string& language) {
    UErrorCode status = U_ZERO_ERROR;
    return FirstCharToUpper(FormatParts(date, "LLLL", icu::Locale::forLanguageTag(language, status)));
}
std::string FormatWeekday(platform::Time date, const std::string& language) {
    UErrorCode status = U_ZERO_ERROR;
    return FormatParts(date, "cccc", icu::Locale::forLanguageTag(language, status));
}
std::string FormatShortWeekday(platform::Time date) { return FormatParts(date, "ccc"); }

std::string FirstCharToUpper(std::string_view text) {
    const auto all = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), std::int32_t(text.size())));
    const std::int32_t end = all.moveIndex32(0, 1);
    return ToUtf8(icu::UnicodeString(all, 0, end).toUpper(GameLocale()) + icu::UnicodeString(all, end));
}

std::string ToUpper(std::string_view text) {
    return ToUtf8(
        icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), std::int32_t(text.size()))).toUpper(GameLocale()));
}

std::optional<platform::Time> ParseLocalDate(std::string_view text) {
    using icu::DateFormat;
    const auto whole = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), std::int32_t(text.size())));
    const icu::Locale locale = WithGregorianCalendar(GameLocale());
    for (const auto date : {DateFormat::kShort, DateFormat::kMedium, DateFormat::kLong}) {
        for (const auto time : {DateFormat::kMedium, DateFormat::kShort, DateFormat::kNone}) {
            const std::unique_ptr<DateFormat> format(DateFormat::createDateTimeInstance(date, time, locale));
            if (!format) continue;
            format->setTimeZone(*icu::TimeZone::getGMT());
            icu::ParsePosition end(0);
            const UDate milliseconds = format->parse(whole, end);
            if (end.getIndex() != 0 && end.getIndex() == whole.length())
                return platform::UnixEpoch + std::chrono::milliseconds(std::int64_t(milliseconds));
        }
    }
    return {};
}

} // namespace client
