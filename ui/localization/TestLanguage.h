#pragma once

#include "app/ServiceLocator.h"
#include "ui/localization/LocalizationManager.h"

namespace client {

/// For tests: sets the language of all texts as long as this object exists.
class TestLanguage {
public:
    explicit TestLanguage(const std::string& locale) {
        ServiceLocator::LocalizationManager = std::make_shared<EditorLocalizationManager>(locale);
    }
    ~TestLanguage() { ServiceLocator::LocalizationManager = nullptr; }
    TestLanguage(const TestLanguage&) = delete;
    TestLanguage& operator=(const TestLanguage&) = delete;
};

} // namespace client
