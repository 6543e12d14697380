#pragma once

#include <cstdlib>
#include <ctime>
#include <string>

namespace platform {

/// Sets the device's time zone, such as "Europe/Berlin", as long as this object exists.
class TestTimeZone {
public:
    explicit TestTimeZone(const char* zone) { Set(zone); }
    ~TestTimeZone() { Set(previousZone); }
    TestTimeZone(const TestTimeZone&) = delete;
    TestTimeZone& operator=(const TestTimeZone&) = delete;

private:
    static void Set(const std::string& zone) {
        zone.empty() ? unsetenv("TZ") : setenv("TZ", zone.c_str(), 1);
        tzset();
    }
    const std::string previousZone = getenv("TZ") ? getenv("TZ") : "";
};

} // namespace platform
