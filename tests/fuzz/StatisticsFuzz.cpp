#include "Fuzz.h"
#include "StatisticsFile.h"

#include <QString>

std::vector<QByteArray> Seeds() {
    return FilesLike("resources/statistics/*.dat");
}

int TestOneInput(const uint8_t* data, size_t size) {
    const auto tables = ParseStatisticsFile(std::string(reinterpret_cast<const char*>(data), size));
    if (!tables)
        return 0;
    const std::string written = FormatStatisticsFile(*tables);
    const auto copy = ParseStatisticsFile(written);
    Require(copy && FormatStatisticsFile(*copy) == written, "what was written reads in another way");
    return 0;
}
