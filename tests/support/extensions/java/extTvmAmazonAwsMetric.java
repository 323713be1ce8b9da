package com.tarvelmont.amazonaws;

public class extTvmAmazonAwsMetric {
    public String name;
    public double value;
}
