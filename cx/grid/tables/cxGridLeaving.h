#pragma once

// What the user leaves, by a key, a press or a command; or what is taken from him.
enum class TcxGridLeave {
    Cell,    // for another one of the record
    Record,  // for another one, or for another view
    Grid,    // for another control; he comes back to the same record
    Form,    // which he has closed
    Gone,    // the cell or its record isn't there any more
    Changes, // he takes back what he did
};
