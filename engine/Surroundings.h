#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

struct TLocalTime {
    int Hour = 0;
    int Minute = 0;
    int Second = 0;
    int Millisecond = 0;
};

// All that the engine asks of the machine it runs on. The default answers are the real ones.
class TSurroundings {
public:
    virtual ~TSurroundings() = default;

    virtual std::uint32_t TickCount() const; // milliseconds since the machine started
    virtual TLocalTime LocalTime() const;
    virtual std::filesystem::path ProgramFolder() const;
    virtual std::string ProgramName() const; // without folder and extension
    virtual std::optional<std::string> ReadFile(const std::filesystem::path& path) const; // none when missing
};

// The surroundings in force, the default ones at first.
TSurroundings& Surroundings();

// Replaces the surroundings until the object goes.
class TSurroundingsOverride {
public:
    explicit TSurroundingsOverride(TSurroundings& replacement);
    ~TSurroundingsOverride();
    TSurroundingsOverride(const TSurroundingsOverride&) = delete;
    TSurroundingsOverride& operator=(const TSurroundingsOverride&) = delete;

private:
    TSurroundings* Previous_;
};
