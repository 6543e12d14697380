#include "ui/localization/LanguageNames.h"

#include <algorithm>

namespace client {

namespace {

struct LanguageName {
    std::string_view code, name;
};

/// Sorted by code, for the binary search.
// clang-format off
constexpr LanguageName names[] = {
    {"", "Europanto"}, {"aa", "Afaraf"}, {"ab", "Аҧсуа"}, {"ae", "Avesta"}, {"af", "Afrikaans"},
    {"af-NA", "Afrikaans (Namibië)"}, {"af-ZA", "Afrikaans (Suid-Afrika)"}, {"agq", "Aghem"}, {"ak", "Akan"},
    {"am", "አማርኛ"}, {"an", "Aragonés"}, {"ar", "العربية"}, {"ar-001", "العربية (العالم)"},
    {"ar-AE", "العربية (الإمارات العربية المتحدة)"}, {"ar-BH", "العربية (البحرين)"}, {"ar-DZ", "العربية (الجزائر)"},
    {"ar-EG", "العربية (مصر)"}, {"ar-IQ", "العربية (العراق)"}, {"ar-JO", "العربية (الأردن)"},
    {"ar-KW", "العربية (الكويت)"}, {"ar-LB", "العربية (لبنان)"}, {"ar-LY", "العربية (ليبيا)"},
    {"ar-MA", "العربية (المغرب)"}, {"ar-OM", "العربية (عُمان)"}, {"ar-QA", "العربية (قطر)"},
    {"ar-SA", "العربية (المملكة العربية السعودية)"}, {"ar-SD", "العربية (السودان)"}, {"ar-SY", "العربية (سوريا)"},
    {"ar-TN", "العربية (تونس)"}, {"ar-YE", "العربية (اليمن)"}, {"as", "অসমীয়া"}, {"asa", "Kipare"}, {"av", "Авар"},
    {"ay", "Aymar"}, {"az", "Azərbaycan"}, {"az-AZ", "Azərbaycan (Azərbaycan)"}, {"az-Cyrl", "Азәрбајҹан (Кирил)"},
    {"az-Cyrl-AZ", "Азәрбајҹан (Кирил, Азәрбајҹан)"}, {"ba", "Башҡорт"}, {"bas", "Ɓàsàa"},
    {"be-BY", "Беларуская (Беларусь)"}, {"bem", "Ichibemba"}, {"bez", "Hibena"}, {"bg", "Български"},
    {"bg-BG", "Български (България)"}, {"bh", "भोजपुरी"}, {"bi", "Bislama"}, {"bm", "Bamanakan"}, {"bn", "বাংলা"},
    {"bn-BD", "বাংলা (বাংলাদেশ)"}, {"bn-IN", "বাংলা (ভারত)"}, {"bo", "བོད་སྐད་"}, {"bo-CN", "བོད་སྐད་ (རྒྱ་ནག)"},
    {"bo-IN", "བོད་སྐད་ (རྒྱ་གར་)"}, {"br", "Brezhoneg"}, {"brx", "बड़ो"},
    {"bs-BA", "Bosanski (Bosna i Hercegovina)"}, {"ca", "Català"}, {"ce", "Нохчийн"}, {"ceb", "Cebuano"},
    {"cgg", "Rukiga"}, {"ch", "Chamoru"}, {"chr", "ᏣᎳᎩ"}, {"co", "Corsu"}, {"cr", "ᓀᐦᐃᔭᐍᐏᐣ"}, {"cs", "Čeština"},
    {"cu", "Словѣньскъ"}, {"cv-CV", "Чӑваш (Кабо-Верде)"}, {"cy-GB", "Cymraeg (Y Deyrnas Unedig)"}, {"da", "Dansk"},
    {"dav", "Kitaita"}, {"de", "Deutsch"}, {"de-AT", "Deutsch (Österreich)"}, {"de-BE", "Deutsch (Belgien)"},
    {"de-CH", "Deutsch (Schweiz)"}, {"de-DE", "Deutsch (Deutschland)"}, {"de-LI", "Deutsch (Liechtenstein)"},
    {"de-LU", "Deutsch (Luxemburg)"}, {"dje", "Zarmaciine"}, {"dua", "Duálá"}, {"dv", "ދިވެހި"}, {"dyo", "Joola"},
    {"dz", "རྫོང་ཁ"}, {"ebu", "Kĩembu"}, {"ee", "Eʋegbe"}, {"ee-GH", "Eʋegbe (Ghana nutome)"},
    {"ee-TG", "Eʋegbe (Togo nutome)"}, {"el", "Ελληνικά"}, {"el-CY", "Ελληνικά (Κύπρος)"},
    {"el-GR", "Ελληνικά (Ελλάδα)"}, {"en", "English"}, {"en-AE", "English (United Arab Emirates)"},
    {"en-AS", "English (American Samoa)"}, {"en-AU", "English (Australia)"}, {"en-BB", "English (Barbados)"},
    {"en-BE", "English (Belgium)"}, {"en-BH", "English (Bahrain)"}, {"en-BM", "English (Bermuda)"},
    {"en-BW", "English (Botswana)"}, {"en-BZ", "English (Belize)"}, {"en-CA", "English (Canada)"},
    {"en-CH", "English (Switzerland)"}, {"en-DZ", "English (Algeria)"}, {"en-EE", "English (Estonia)"},
    {"en-EG", "English (Egypt)"}, {"en-GB", "English (United Kingdom)"}, {"en-GU", "English (Guam)"},
    {"en-GY", "English (Guyana)"}, {"en-HK", "English (Hong Kong SAR China)"}, {"en-ID", "English (Indonesia)"},
    {"en-IE", "English (Ireland)"}, {"en-IL", "English (Israel)"}, {"en-IN", "English (India)"},
    {"en-JM", "English (Jamaica)"}, {"en-JO", "English (Jordan)"}, {"en-KW", "English (Kuwait)"},
    {"en-LT", "English (Lithuania)"}, {"en-LU", "English (Luxembourg)"}, {"en-LV", "English (Latvia)"},
    {"en-MH", "English (Marshall Islands)"}, {"en-MO", "English (Macao SAR China)"},
    {"en-MP", "English (Northern Mariana Islands)"}, {"en-MT", "English (Malta)"}, {"en-MU", "English (Mauritius)"},
    {"en-MY", "English (Malaysia)"}, {"en-NA", "English (Namibia)"}, {"en-NZ", "English (New Zealand)"},
    {"en-OM", "English (Oman)"}, {"en-PH", "English (Philippines)"}, {"en-PK", "English (Pakistan)"},
    {"en-QA", "English (Qatar)"}, {"en-SA", "English (Saudi Arabia)"}, {"en-SG", "English (Singapore)"},
    {"en-TH", "English (Thailand)"}, {"en-TT", "English (Trinidad & Tobago)"},
    {"en-UM", "English (U.S. Outlying Islands)"}, {"en-US", "English (United States)"},
    {"en-US-POSIX", "English (United States, Computer)"}, {"en-VI", "English (U.S. Virgin Islands)"},
    {"en-VN", "English (Vietnam)"}, {"en-ZA", "English (South Africa)"}, {"en-ZW", "English (Zimbabwe)"},
    {"eo", "Esperanto"}, {"es", "Español"}, {"es-419", "Español (Latinoamérica)"}, {"es-AR", "Español (Argentina)"},
    {"es-BO", "Español (Bolivia)"}, {"es-CL", "Español (Chile)"}, {"es-CO", "Español (Colombia)"},
    {"es-CR", "Español (Costa Rica)"}, {"es-DO", "Español (República Dominicana)"}, {"es-EC", "Español (Ecuador)"},
    {"es-ES", "Español (España)"}, {"es-GQ", "Español (Guinea Ecuatorial)"}, {"es-GT", "Español (Guatemala)"},
    {"es-HN", "Español (Honduras)"}, {"es-MX", "Español (México)"}, {"es-NI", "Español (Nicaragua)"},
    {"es-PA", "Español (Panamá)"}, {"es-PE", "Español (Perú)"}, {"es-PR", "Español (Puerto Rico)"},
    {"es-PY", "Español (Paraguay)"}, {"es-SV", "Español (El Salvador)"}, {"es-US", "Español (Estados Unidos)"},
    {"es-UY", "Español (Uruguay)"}, {"es-VE", "Español (Venezuela)"}, {"et", "Eesti"}, {"et-EE", "Eesti (Eesti)"},
    {"eu-ES", "Euskara (Espainia)"}, {"ewo", "Ewondo"}, {"fa", "فارسی"}, {"fa-AF", "فارسی (افغانستان)"},
    {"fa-IR", "فارسی (ایران)"}, {"ff", "Pulaar"}, {"fi", "Suomi"}, {"fil", "Filipino"}, {"fj", "Vosa Vakaviti"},
    {"fo", "Føroyskt"}, {"fo-FO", "Føroyskt (Føroyar)"}, {"fr", "Français"}, {"fr-BE", "Français (Belgique)"},
    {"fr-BF", "Français (Burkina Faso)"}, {"fr-BI", "Français (Burundi)"}, {"fr-BJ", "Français (Bénin)"},
    {"fr-BL", "Français (Saint-Barthélemy)"}, {"fr-CA", "Français (Canada)"}, {"fr-CD", "Français (Congo-Kinshasa)"},
    {"fr-CF", "Français (République centrafricaine)"}, {"fr-CG", "Français (Congo-Brazzaville)"},
    {"fr-CH", "Français (Suisse)"}, {"fr-CI", "Français (Côte d’Ivoire)"}, {"fr-CM", "Français (Cameroun)"},
    {"fr-DJ", "Français (Djibouti)"}, {"fr-FR", "Français (France)"}, {"fr-GA", "Français (Gabon)"},
    {"fr-GF", "Français (Guyane française)"}, {"fr-GN", "Français (Guinée)"}, {"fr-GP", "Français (Guadeloupe)"},
    {"fr-GQ", "Français (Guinée équatoriale)"}, {"fr-KM", "Français (Comores)"}, {"fr-LU", "Français (Luxembourg)"},
    {"fr-MA", "Français (Maroc)"}, {"fr-MC", "Français (Monaco)"}, {"fr-MF", "Français (Saint-Martin)"},
    {"fr-MG", "Français (Madagascar)"}, {"fr-ML", "Français (Mali)"}, {"fr-MQ", "Français (Martinique)"},
    {"fr-MU", "Français (Maurice)"}, {"fr-NE", "Français (Niger)"}, {"fr-RE", "Français (La Réunion)"},
    {"fr-RW", "Français (Rwanda)"}, {"fr-SN", "Français (Sénégal)"}, {"fr-TD", "Français (Tchad)"},
    {"fr-TG", "Français (Togo)"}, {"fr-TN", "Français (Tunisie)"}, {"fr-YT", "Français (Mayotte)"},
    {"fy-NL", "Frysk (Nederlân)"}, {"ga-IE", "Gaeilge (Éire)"}, {"gd", "Gàidhlig"}, {"gl-ES", "Galego (España)"},
    {"gn", "Avañe'ẽ"}, {"gsw", "Schwiizertüütsch"}, {"gu", "ગુજરાતી"}, {"gu-IN", "ગુજરાતી (ભારત)"},
    {"guz", "Ekegusii"}, {"gv", "Gaelg"}, {"ha", "Hausa"}, {"ha-GH", "Hausa (Gana)"}, {"ha-NE", "Hausa (Nijar)"},
    {"ha-NG", "Hausa (Nijeriya)"}, {"haw", "ʻŌlelo Hawaiʻi"}, {"he", "עברית"}, {"hi", "हिन्दी"},
    {"hi-IN", "हिन्दी (भारत)"}, {"ho", "Hiri Motu"}, {"hr", "Hrvatski"}, {"ht-HT", "Kreyòl ayisyen (Ayiti)"},
    {"hu", "Magyar"}, {"hy", "Հայերէն"}, {"hz", "Otjiherero"}, {"ia", "Interlingua"}, {"id", "Bahasa Indonesia"},
    {"ie", "Interlingue"}, {"ig", "Igbo"}, {"ii", "ꆈꌠꉙ"}, {"ik", "Iñupiaq"}, {"io", "Ido"},
    {"is-IS", "Íslenska (Ísland)"}, {"it", "Italiano"}, {"it-CH", "Italiano (Svizzera)"},
    {"it-IT", "Italiano (Italia)"}, {"iu", "ᐃᓄᒃᑎᑐᑦ"}, {"ja", "日本語"}, {"jmc", "Kimachame"}, {"jv", "Basa Jawa"},
    {"ka", "ქართული"}, {"ka-GE", "ქართული (საქართველო)"}, {"kab", "Taqbaylit"}, {"kam", "Kikamba"},
    {"kde", "Chimakonde"}, {"kea", "Kabuverdianu"}, {"kg", "Kikongo"}, {"khq", "Koyra ciini"}, {"ki", "Gikuyu"},
    {"kj", "Kuanyama"}, {"kk", "Қазақ тілі"}, {"kl", "Kalaallisut"}, {"kln", "Kalenjin"}, {"km", "ខ្មែរ"},
    {"km-KH", "ខ្មែរ (កម្ពុជា)"}, {"kn", "ಕನ್ನಡ"}, {"kn-IN", "ಕನ್ನಡ (ಭಾರತ)"}, {"ko", "한국어"}, {"kok", "कोंकणी"},
    {"kr", "Kanuri"}, {"ks", "کٲشُر"}, {"ksb", "Kishambaa"}, {"ksf", "Rikpa"}, {"ku-TR", "Kurdî (Tirkiye)"},
    {"kv", "Коми"}, {"kw", "Kernewek"}, {"ky", "Кыргызча"}, {"la-VA", "lingua Latina"}, {"lag", "Kɨlaangi"},
    {"lb", "Lëtzebuergesch"}, {"lg", "Luganda"}, {"li", "Limburgs"}, {"ln", "Lingála"},
    {"ln-CD", "Lingála (Republíki ya Kongó Demokratíki)"}, {"ln-CG", "Lingála (Kongo)"}, {"lo", "ພາສາລາວ"},
    {"lt", "Lietuvių"}, {"lt-LT", "Lietuvių (Lietuva)"}, {"lu", "Tshiluba"}, {"luo", "Dholuo"}, {"luy", "Luluhia"},
    {"lv-LV", "Latviešu (Latvija)"}, {"mas", "Maa"}, {"mas-KE", "Maa (Kenya)"}, {"mas-TZ", "Maa (Tansania)"},
    {"mer", "Kĩmĩrũ"}, {"mfe", "Kreol morisien"}, {"mg", "Malagasy"}, {"mgh", "Makua"}, {"mh", "Kajin M̧ajeļ"},
    {"mi-NZ", "Māori (Aotearoa)"}, {"mk", "Македонски"}, {"mk-MK", "Македонски (Северна Македонија)"},
    {"ml", "മലയാളം"}, {"ml-IN", "മലയാളം (ഇന്ത്യ)"}, {"mn", "Монгол"}, {"mn-MN", "Монгол (Монгол)"}, {"mr", "मराठी"},
    {"ms", "Bahasa Melayu"}, {"ms-BN", "Bahasa Melayu (Brunei)"}, {"ms-MY", "Bahasa Melayu (Malaysia)"},
    {"ms-SG", "Bahasa Melayu (Singapura)"}, {"mt-MT", "Malti (Malta)"}, {"mua", "Mundaŋ"}, {"my", "ဗမာ"},
    {"na", "Ekakairũ Naoero"}, {"nap-IT", "Napulitano (Italia)"}, {"naq", "Khoekhoegowab"}, {"nb", "Norsk bokmål"},
    {"nd", "IsiNdebele"}, {"ne", "नेपाली"}, {"ne-IN", "नेपाली (भारत)"}, {"ne-NP", "नेपाली (नेपाल)"}, {"ng", "Owambo"},
    {"nl", "Nederlands"}, {"nl-AW", "Nederlands (Aruba)"}, {"nl-BE", "Nederlands (België)"},
    {"nl-CW", "Nederlands (Curaçao)"}, {"nl-LU", "Nederlands (Luxemburg)"}, {"nl-NL", "Nederlands (Nederland)"},
    {"nl-SX", "Nederlands (Sint-Maarten)"}, {"nmg", "Kwasio"}, {"nn", "Norsk nynorsk"}, {"no", "Norsk"},
    {"nr", "isiNdebele"}, {"nus", "Thok Nath"}, {"nv", "Diné bizaad"}, {"ny", "Chichewa"}, {"nyn", "Runyankore"},
    {"oc", "Occitan"}, {"oj", "ᐊᓂᔑᓈᐯᒧᐎᓐ"}, {"om", "Oromoo"}, {"om-ET", "Oromoo (Itoophiyaa)"},
    {"om-KE", "Oromoo (Keeniyaa)"}, {"or", "ଓଡ଼ିଆ"}, {"or-IN", "ଓଡ଼ିଆ (ଭାରତ)"}, {"os", "Ирон"}, {"pa", "ਪੰਜਾਬੀ"},
    {"pa-Arab", "پنجابی (عربی)"}, {"pa-Arab-PK", "پنجابی (عربی, پاکستان)"}, {"pa-IN", "ਪੰਜਾਬੀ (ਭਾਰਤ)"},
    {"pi", "पाऴि"}, {"pl", "Polski"}, {"pms-IT", "Piemontèis (Italia)"}, {"ps", "پښتو"},
    {"ps-AF", "پښتو (افغانستان)"}, {"pt-AO", "Português (Angola)"}, {"pt-BR", "Português (Brasil)"},
    {"pt-GW", "Português (Guiné-Bissau)"}, {"pt-MO", "Português (Macau, RAE da China)"},
    {"pt-MZ", "Português (Moçambique)"}, {"pt-PT", "Português (Europeu)"},
    {"pt-ST", "Português (São Tomé e Príncipe)"}, {"qu", "Runasimi"}, {"rm", "Rumantsch"}, {"rn", "Ikirundi"},
    {"ro", "Română"}, {"ro-MD", "Română (Republica Moldova)"}, {"ro-RO", "Română (România)"}, {"rof", "Kihorombo"},
    {"ru", "Русский"}, {"ru-MD", "Русский (Молдова)"}, {"ru-RU", "Русский (Россия)"}, {"ru-UA", "Русский (Украина)"},
    {"rw", "Kinyarwanda"}, {"rwk", "Kiruwa"}, {"sa", "संस्कृत भाषा"}, {"saq", "Kisampur"}, {"sbp", "Ishisangu"},
    {"sc-IT", "Sardu (Itàlia)"}, {"sd", "سنڌي"}, {"se", "Davvisámegiella"}, {"seh", "Sena"},
    {"ses", "Koyraboro senni"}, {"sg", "Sängö"}, {"shi", "ⵜⴰⵛⵍⵃⵉⵜ"}, {"shi-MA", "ⵜⴰⵛⵍⵃⵉⵜ (ⵍⵎⵖⵔⵉⴱ)"},
    {"shi-Tfng", "ⵜⴰⵛⵍⵃⵉⵜ (ⵜⵉⴼⵉⵏⴰⵖ)"}, {"shi-Tfng-MA", "ⵜⴰⵛⵍⵃⵉⵜ (ⵜⵉⴼⵉⵏⴰⵖ, ⵍⵎⵖⵔⵉⴱ)"}, {"si", "සිංහල"},
    {"sk", "Slovenčina"}, {"sl", "Slovenščina"}, {"sl-SI", "Slovenščina (Slovenija)"}, {"sm", "Gagana Samoa"},
    {"sn", "ChiShona"}, {"so", "Soomaali"}, {"so-DJ", "Soomaali (Jabuuti)"}, {"so-ET", "Soomaali (Itoobiya)"},
    {"so-KE", "Soomaali (Kenya)"}, {"so-SO", "Soomaali (Soomaaliya)"}, {"sq", "Shqip"}, {"sr", "Српски"},
    {"sr-BA", "Српски (Босна и Херцеговина)"}, {"sr-Latn", "Srpski (Latinica)"},
    {"sr-Latn-BA", "Srpski (Latinica, Bosna i Hercegovina)"}, {"sr-Latn-ME", "Srpski (Latinica, Crna Gora)"},
    {"sr-Latn-RS", "Srpski (Latinica, Srbija)"}, {"sr-ME", "Srpski (Crna Gora)"}, {"sr-RS", "Српски (Србија)"},
    {"ss", "SiSwati"}, {"st", "Sesotho"}, {"su", "Basa Sunda"}, {"sv", "Svenska"}, {"sv-FI", "Svenska (Finland)"},
    {"sv-SE", "Svenska (Sverige)"}, {"sw", "Kiswahili"}, {"sw-KE", "Kiswahili (Kenya)"},
    {"sw-TZ", "Kiswahili (Tanzania)"}, {"swc", "Kiswahili ya Kongo"}, {"ta", "தமிழ்"}, {"ta-IN", "தமிழ் (இந்தியா)"},
    {"ta-LK", "தமிழ் (இலங்கை)"}, {"ta-SG", "தமிழ் (சிங்கப்பூர்)"}, {"te", "తెలుగు"}, {"te-IN", "తెలుగు (భారతదేశం)"},
    {"teo", "Kiteso"}, {"teo-KE", "Kiteso (Kenia)"}, {"teo-UG", "Kiteso (Uganda)"}, {"tg", "Тоҷикӣ"}, {"th", "ไทย"},
    {"ti", "ትግርኛ"}, {"ti-ER", "ትግርኛ (ኤርትራ)"}, {"ti-ET", "ትግርኛ (ኢትዮጵያ)"}, {"tk", "Türkmen dili"},
    {"tlh-KL", "tlhIngan Hol"}, {"tn", "Setswana"}, {"to", "Lea fakatonga"}, {"tpi", "Tok Pisin"}, {"tr", "Türkçe"},
    {"ts", "Xitsonga"}, {"tt", "Татар"}, {"tw", "Twi"}, {"twq", "Tasawaq senni"}, {"ty", "Reo Tahiti"},
    {"tzm", "Tamaziɣt n laṭlaṣ"}, {"ug", "ئۇيغۇرچە"}, {"uk", "Українська"}, {"ur", "اردو"}, {"ur-IN", "اردو (بھارت)"},
    {"ur-PK", "اردو (پاکستان)"}, {"uz", "O‘zbek"}, {"uz-Arab", "اوزبیک (عربی)"},
    {"uz-Arab-AF", "اوزبیک (عربی, افغانستان)"}, {"uz-Latn", "O‘zbek (lotin)"},
    {"uz-Latn-UZ", "O‘zbek (lotin, Oʻzbekiston)"}, {"uz-UZ", "O‘zbek (Oʻzbekiston)"}, {"vai", "ꕙꔤ"},
    {"vai-LR", "ꕙꔤ (ꕞꔤꔫꕩ)"}, {"vai-Latn", "Vai (Latin)"}, {"vai-Latn-LR", "Vai (Latin, Laibhiya)"},
    {"ve", "Tshivenḓa"}, {"vi", "Tiếng Việt"}, {"vo", "Volapük"}, {"vun", "Kyivunjo"}, {"wa", "Walon"},
    {"wo", "Wolof"}, {"xh", "IsiXhosa"}, {"xog", "Olusoga"}, {"yav", "Nuasue"}, {"yi", "ייִדיש"},
    {"yo", "Èdè Yorùbá"}, {"za", "Saɯ cueŋƅ"}, {"zh-CN", "简体中文"}, {"zh-HK", "繁體中文（香港）"},
    {"zh-Hans-CN", "Simplified Chinese"}, {"zh-Hans-HK", "Simplified Chinese"}, {"zh-Hans-MO", "Simplified Chinese"},
    {"zh-Hant-MO", "Traditional Chinese"}, {"zh-Hant-TW", "Traditional Chinese"}, {"zh-SG", "简体中文（新加坡）"},
    {"zh-TW", "繁體中文"}, {"zu", "IsiZulu"}
};
// clang-format on

} // namespace

std::string GetOneSkyLocaleNameInNativeLanguage(std::string_view localeCode) {
    const auto* found = std::ranges::lower_bound(names, localeCode, {}, &LanguageName::code);
    return std::string(found != std::end(names) && found->code == localeCode ? found->name : localeCode);
}

std::string GetLocaleNameInNativeLanguage(std::string_view localeCode) {
    // The game has only one variant of each of these languages, so their names do not mention the region.
    if (localeCode == "en-US") return "English";
    if (localeCode == "es-419") return "Español";
    if (localeCode == "pt-BR") return "Português";
    return GetOneSkyLocaleNameInNativeLanguage(localeCode);
}

} // namespace client
