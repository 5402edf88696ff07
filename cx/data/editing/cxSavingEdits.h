#pragma once

class TcxCustomDataController;

// Saves the edit before a setting changes that rebuilds the records or their rows. Raises when the edit can't
// be saved, so that the setting stays as it was. False: the controller has gone.
bool SaveEdited(TcxCustomDataController& controller);
