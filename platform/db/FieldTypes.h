#pragma once

enum TFieldType {
    ftUnknown,
    ftString,
    ftInteger,
    ftLargeint,
    ftAutoInc,
    ftBoolean,
    ftFloat,
    ftCurrency,
    ftBCD,
    ftDate,
    ftTime,
    ftDateTime,
    ftMemo,
    ftBlob,
    ftGraphic,
};
