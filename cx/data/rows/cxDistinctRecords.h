#pragma once

#include <vector>

class TcxDataStorage;
class TcxValueDef;

// For each value in a column of the storage the first record that has it, in the order of the values; one
// without any value comes first.
std::vector<int> DistinctRecords(const TcxDataStorage& storage, const TcxValueDef& def);
