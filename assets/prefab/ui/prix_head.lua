return node{ "prix_head", from = "prefab/ui/gin13_head" }
