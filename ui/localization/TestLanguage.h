#pragma once

#include "app/ServiceLocator.h"
#include "ui/localization/LocalizationManager.h"

namespace client {

/// For tests: all texts are in this language as long as it lives.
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
