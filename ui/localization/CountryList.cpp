#include "ui/localization/CountryList.h"

#include "platform/core/Log.h"
#include "platform/draw/Pictures.h"
#include "ui/UntrustedText.h"

namespace client {

namespace {

struct CountryName {
    const char *code, *name;
};
// clang-format off
const struct {
    const char* name;
    std::vector<CountryName> countries;
} catalogue[] = {
    {"The United States and Canada", {
        {"CA", "Canada"}, {"US", "United States"}}},
    {"Europe", {
        {"AL", "Albania"}, {"AT", "Austria"}, {"BY", "Belarus"}, {"BE", "Belgium"}, {"BA", "Bosnia & Herzegovina"},
        {"BG", "Bulgaria"}, {"HR", "Croatia"}, {"CY", "Cyprus"}, {"CZ", "Czech Republic"}, {"DK", "Denmark"},
        {"EE", "Estonia"}, {"GB-ENG", "England"}, {"FI", "Finland"}, {"FR", "France"}, {"DE", "Germany"},
        {"GR", "Greece"}, {"HU", "Hungary"}, {"IS", "Iceland"}, {"IE", "Ireland"}, {"IT", "Italy"}, {"XK", "Kosovo"},
        {"LV", "Latvia"}, {"LT", "Lithuania"}, {"LU", "Luxembourg"}, {"MT", "Malta"}, {"MD", "Moldova"},
        {"ME", "Montenegro"}, {"NL", "Netherlands"}, {"GB-NIR", "Northern Ireland"}, {"MK", "Macedonia"},
        {"NO", "Norway"}, {"PL", "Poland"}, {"PT", "Portugal"}, {"RO", "Romania"}, {"RU", "Russia"},
        {"GB-SCT", "Scotland"}, {"RS", "Serbia"}, {"SK", "Slovakia"}, {"SI", "Slovenia"}, {"ES", "Spain"},
        {"SE", "Sweden"}, {"CH", "Switzerland"}, {"TR", "Turkey"}, {"UA", "Ukraine"}, {"GB", "United Kingdom"},
        {"GB-WLS", "Wales"}}},
    {"Africa, Middle East, and India", {
        {"AF", "Afghanistan"}, {"DZ", "Algeria"}, {"AO", "Angola"}, {"AM", "Armenia"}, {"AZ", "Azerbaijan"},
        {"BH", "Bahrain"}, {"BJ", "Benin"}, {"BW", "Botswana"}, {"BF", "Burkina Faso"}, {"CD", "D.R. Congo"},
        {"CG", "Congo Republic"}, {"EG", "Egypt"}, {"GA", "Gabon"}, {"GM", "Gambia"}, {"GE", "Georgia"},
        {"GH", "Ghana"}, {"GW", "Guinea-Bissau"}, {"IN", "India"}, {"IQ", "Iraq"}, {"IR", "Iran"}, {"IL", "Israel"},
        {"JO", "Jordan"}, {"KE", "Kenya"}, {"KW", "Kuwait"}, {"LB", "Lebanon"}, {"LR", "Liberia"}, {"LY", "Libya"},
        {"MG", "Madagascar"}, {"MW", "Malawi"}, {"ML", "Mali"}, {"MR", "Mauritania"}, {"MU", "Mauritius"},
        {"MA", "Morocco"}, {"MZ", "Mozambique"}, {"NA", "Namibia"}, {"NE", "Niger"}, {"NG", "Nigeria"},
        {"OM", "Oman"}, {"QA", "Qatar"}, {"RW", "Rwanda"}, {"ST", "Sao Tome & Principe"}, {"SA", "Saudi Arabia"},
        {"SN", "Senegal"}, {"SC", "Seychelles"}, {"SL", "Sierra Leone"}, {"ZA", "South Africa"}, {"TZ", "Tanzania"},
        {"TN", "Tunisia"}, {"UG", "Uganda"}, {"AE", "United Arab Emirates"}, {"YE", "Yemen"}, {"ZM", "Zambia"},
        {"ZW", "Zimbabwe"}}},
    {"Latin America and the Caribbean", {
        {"AI", "Anguilla"}, {"AG", "Antigua & Barbuda"}, {"AR", "Argentina"}, {"BS", "Bahamas"}, {"BB", "Barbados"},
        {"BZ", "Belize"}, {"BM", "Bermuda"}, {"BO", "Bolivia"}, {"BR", "Brazil"}, {"VG", "Virgin Islands"},
        {"KY", "Cayman Islands"}, {"CL", "Chile"}, {"CO", "Colombia"}, {"CR", "Costa Rica"}, {"DM", "Dominica"},
        {"DO", "Dominican Republic"}, {"EC", "Ecuador"}, {"SV", "El Salvador"}, {"GD", "Grenada"},
        {"GT", "Guatemala"}, {"GY", "Guyana"}, {"HN", "Honduras"}, {"JM", "Jamaica"}, {"MX", "Mexico"},
        {"MS", "Montserrat"}, {"NI", "Nicaragua"}, {"PA", "Panama"}, {"PY", "Paraguay"}, {"PE", "Peru"},
        {"KN", "St. Kitts & Nevis"}, {"LC", "St. Lucia"}, {"VC", "St. Vincent & the Grenadines"}, {"SR", "Suriname"},
        {"TT", "Trinidad & Tobago"}, {"TC", "Turks & Caicos Islands"}, {"UY", "Uruguay"}, {"VE", "Venezuela"}}},
    {"Asia Pacific", {
        {"AU", "Australia"}, {"BT", "Bhutan"}, {"BN", "Brunei"}, {"KH", "Cambodia"}, {"CN", "China"}, {"FJ", "Fiji"},
        {"HK", "Hong Kong"}, {"ID", "Indonesia"}, {"JP", "Japan"}, {"KZ", "Kazakhstan"}, {"KR", "Korea"},
        {"KG", "Kyrgyzstan"}, {"LA", "Laos"}, {"MO", "Macau"}, {"MY", "Malaysia"}, {"MV", "Maldives"},
        {"FM", "Micronesia"}, {"MN", "Mongolia"}, {"MM", "Myanmar"}, {"NR", "Nauru"}, {"NP", "Nepal"},
        {"NZ", "New Zealand"}, {"PK", "Pakistan"}, {"PW", "Palau"}, {"PG", "Papua New Guinea"}, {"PH", "Philippines"},
        {"SG", "Singapore"}, {"SB", "Solomon Islands"}, {"LK", "Sri Lanka"}, {"TW", "Taiwan"}, {"TJ", "Tajikistan"},
        {"TH", "Thailand"}, {"TO", "Tonga"}, {"TM", "Turkmenistan"}, {"UZ", "Uzbekistan"}, {"VU", "Vanuatu"},
        {"VN", "Vietnam"}}}
};
// clang-format on

} // namespace

platform::Sprite FindFlag(std::string code) {
    if (!IsAssetName(code)) return {}; // another player may have sent any text as the code
    for (char& c : code) c = char(std::tolower(c));
    const auto picture = platform::FindPicture("UI/CountryIcons/" + code);
    return picture ? platform::Sprite{*picture} : platform::Sprite{};
}

const std::vector<Region>& GetCountryOptions() {
    static const auto regions = [] {
        std::vector<Region> all;
        for (const auto& [regionName, countries] : catalogue) {
            Region& region = all.emplace_back(regionName);
            for (const auto& [code, name] : countries) {
                if (const platform::Sprite flag = FindFlag(code); flag.texture)
                    region.Options.push_back({code, name, flag});
                else
                    logger.Error("Failed to load asset at path UI/CountryIcons/{}", code);
            }
        }
        return all;
    }();
    return regions;
}

} // namespace client
