#include "Surroundings.h"

#include <chrono>
#include <ctime>
#include <fstream>

using namespace std::chrono;

std::uint32_t TSurroundings::TickCount() const {
    const auto sinceStart = steady_clock::now().time_since_epoch();
    return static_cast<std::uint32_t>(duration_cast<milliseconds>(sinceStart).count());
}

TLocalTime TSurroundings::LocalTime() const {
    const auto now = system_clock::now();
    const std::time_t seconds = system_clock::to_time_t(now);
    std::tm local{};
    localtime_r(&seconds, &local);
    const auto millisecond = duration_cast<milliseconds>(now.time_since_epoch()).count() % 1000;
    return {local.tm_hour, local.tm_min, local.tm_sec, static_cast<int>(millisecond)};
}

static std::filesystem::path ProgramFile() {
    return std::filesystem::read_symlink("/proc/self/exe");
}

std::filesystem::path TSurroundings::ProgramFolder() const {
    return ProgramFile().parent_path();
}

std::string TSurroundings::ProgramName() const {
    return ProgramFile().stem().string();
}

std::optional<std::string> TSurroundings::ReadFile(const std::filesystem::path& path) const {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error); // an error for a folder, too
    if (error)
        return std::nullopt;
    std::string content(size, '\0');
    std::ifstream file(path, std::ios::binary);
    if (!file.read(content.data(), static_cast<std::streamsize>(size)))
        return std::nullopt;
    return content;
}

static TSurroundings RealSurroundings;
static TSurroundings* Current = &RealSurroundings;

TSurroundings& Surroundings() {
    return *Current;
}

TSurroundingsOverride::TSurroundingsOverride(TSurroundings& replacement) : Previous_(Current) {
    Current = &replacement;
}

TSurroundingsOverride::~TSurroundingsOverride() {
    Current = Previous_;
}
