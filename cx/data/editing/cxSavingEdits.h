#pragma once

class TcxCustomDataController;

// Before a setting changes that has the records, or their rows, made anew. What can't be saved raises, and
// the setting stays as it was. False: the controller has gone.
bool SaveEdited(TcxCustomDataController& controller);
