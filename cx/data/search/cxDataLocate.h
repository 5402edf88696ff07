#pragma once

#include <vector>

class TcxCustomDataController;
class TcxCustomDataField;
class TcxValueDefReader;

// Finds records by the values of some fields.
class TcxDataControllerKeyLocateObject {
public:
    explicit TcxDataControllerKeyLocateObject(TcxCustomDataController& controller)
        : Controller_(controller) {}
    ~TcxDataControllerKeyLocateObject() { FreeKeyRecord(); }
    TcxDataControllerKeyLocateObject(const TcxDataControllerKeyLocateObject&) = delete;
    TcxDataControllerKeyLocateObject& operator=(const TcxDataControllerKeyLocateObject&) = delete;

    std::vector<const TcxCustomDataField*> KeyFields;

    void ReadKeyRecord(const TcxValueDefReader& reader); // the values to look for
    int FindRecord() const;                              // the first one that has them all, or -1
    void FreeKeyRecord();

private:
    TcxCustomDataController& Controller_;
    int KeyRecord_ = 0; // a scratch record
};
