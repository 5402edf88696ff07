#include "StatisticsFile.h"

#include "Surroundings.h"

#include <algorithm>
#include <cstdint>
#include <string_view>

namespace {

// Every value in the file follows a byte that tells its kind.
enum TTag : std::uint8_t {
    Int8Tag = 2,
    Int16Tag = 3,
    Int32Tag = 4,
    ShortTextTag = 6, // one byte of length
    LongTextTag = 12, // four bytes of length
    WideTextTag = 18, // four bytes of length, two for each character
};

// Calls `value` for each number and `text` for each text, in the order of the file.
template <class TTables, class TText, class TValue>
void VisitTables(TTables& tables, TText text, TValue value) {
    for (int i = 0; i < 3; ++i)
        text();
    for (auto& startingHands : tables.PreFlop)
        for (auto& entry : startingHands)
            value(entry);
    for (auto& streets : tables.PostFlop)
        for (auto& ownClasses : streets) {
            text();
            for (auto& threats : ownClasses)
                for (auto& entry : threats)
                    value(entry);
        }
    text();
}

// Reads values one after the other. Once one is missing or of another kind, Failed() stays true.
class TTagReader {
public:
    explicit TTagReader(std::string_view rest) : Rest_(rest) {}

    bool Failed() const { return Failed_; }

    int ReadInteger() {
        switch (Number(1)) {
        case Int8Tag:
            return static_cast<std::int8_t>(Number(1));
        case Int16Tag:
            return static_cast<std::int16_t>(Number(2));
        case Int32Tag:
            return static_cast<std::int32_t>(Number(4));
        default:
            Failed_ = true;
            return 0;
        }
    }

    void SkipText() {
        switch (Number(1)) {
        case ShortTextTag:
            Take(Number(1));
            break;
        case LongTextTag:
            Take(Number(4));
            break;
        case WideTextTag:
            Take(std::uint64_t{2} * Number(4));
            break;
        default:
            Failed_ = true;
        }
    }

private:
    std::string_view Take(std::uint64_t size) {
        if (Failed_ || size > Rest_.size()) {
            Failed_ = true;
            return {};
        }
        const std::string_view taken = Rest_.substr(0, size);
        Rest_.remove_prefix(size);
        return taken;
    }

    // Little-endian; 0, which is no tag, when the data end.
    std::uint32_t Number(int size) {
        std::uint32_t number = 0;
        int shift = 0;
        for (char c : Take(size)) {
            number |= std::uint32_t{static_cast<std::uint8_t>(c)} << shift;
            shift += 8;
        }
        return number;
    }

    std::string_view Rest_;
    bool Failed_ = false;
};

// False for names that would lead out of the program's folder or to the program's settings.
bool MayNameFile(const std::string& playerName) {
    return !playerName.empty() && playerName.front() != '.' &&
           playerName.find_first_of(std::string_view("/\\:\0", 4)) == std::string::npos &&
           playerName != Surroundings().ProgramName();
}

} // namespace

std::shared_ptr<const TStatisticsTables> ParseStatisticsFile(const std::string& content) {
    TTagReader reader(content);
    auto tables = std::make_shared<TStatisticsTables>();
    VisitTables(
        *tables, [&] { reader.SkipText(); },
        [&](int& entry) { entry = std::clamp(reader.ReadInteger(), 0, HighestRating); });
    return reader.Failed() ? nullptr : tables;
}

std::string FormatStatisticsFile(const TStatisticsTables& tables) {
    std::string content;
    const auto append = [&](TTag tag, int byte) {
        content += {static_cast<char>(tag), static_cast<char>(byte)};
    };
    VisitTables(
        tables, [&] { append(ShortTextTag, 0); }, [&](int entry) { append(Int8Tag, entry); });
    return content;
}

std::shared_ptr<const TStatisticsTables> TStatisticsFiles::TablesFor(const std::string& playerName) {
    if (MayNameFile(playerName))
        if (auto tables = Load(playerName + ".dat"))
            return tables;
    if (auto tables = Load("CalcS1.dat"))
        return tables;
    static const auto noKnowledge = std::make_shared<const TStatisticsTables>();
    return noKnowledge;
}

std::shared_ptr<const TStatisticsTables> TStatisticsFiles::Load(const std::string& fileName) {
    const auto content = Surroundings().ReadFile(Surroundings().ProgramFolder() / fileName);
    if (!content)
        return nullptr;
    if (*content != Content_) {
        Content_ = *content;
        Tables_ = ParseStatisticsFile(Content_);
    }
    return Tables_;
}
