#pragma once

// What the user leaves, by a key, a press or a command; or what is taken from him.
enum class TcxGridLeave {
    Cell,    // for another cell of the record
    Record,  // for another record, or another view
    Grid,    // for another control; the user comes back to the same record
    Form,    // which the user has closed
    Gone,    // the cell or its record isn't there any more
    Changes, // the user takes back what he did
};
