// Owns the precompiled header that all other sources share.
