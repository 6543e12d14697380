#pragma once

#include "app/ServiceLocator.h"
#include "ui/localization/LocalizationManager.h"

namespace client {

/// For tests: all texts are in this language as long as it lives.
class TestLanguage {
public:
    explicit TestLanguage(std::string locale) {
        ServiceLocator::LocalizationManager = std::make_shared<Texts>(std::move(locale));
    }
    ~TestLanguage() { ServiceLocator::LocalizationManager = nullptr; }
    TestLanguage(const TestLanguage&) = delete;
    TestLanguage& operator=(const TestLanguage&) = delete;

private:
    class Texts : public LocalizationManager {
    public:
        explicit Texts(std::string language) : locale(std::move(language)) {
            FullPackage = GetLocPackageFromBakedFiles();
            AddPackedTable(*FullPackage, locale);
        }
        std::string GetLocale() const override { return locale; }

    private:
        std::string locale;
    };
};

} // namespace client
