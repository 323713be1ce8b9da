package com.tarvelmont.amazonaws;

public class extTvmAmazonAwsAttribute {
    public String name, value;
}
