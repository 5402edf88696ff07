#pragma once

#include <QStringList>

#include <string>
#include <vector>

// The engine speaks UTF-8.
inline QStringList ToStringList(const std::vector<std::string>& lines) {
    QStringList result;
    for (const std::string& line : lines)
        result << QString::fromStdString(line);
    return result;
}
